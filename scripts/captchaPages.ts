import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { readSettings } from '../src/config/buildSettings.ts'

/** Where each page stands, and which window it tells that the task is solved. */
const listeners = { 'hybrid/html/tCaptcha.html': 'parent', 'static/html/tCaptchaH5.html': 'top' }

/**
 * Writes the pages in which the captcha service runs. They stand apart from the app: the service's script is none of ours,
 * and is fetched only there.
 */
export function captchaPages(): Plugin {
  let base = ''
  let settings = readSettings({})

  function write(listener: string): string {
    const values = {
      script: settings.VITE_CAPTCHA_SCRIPT,
      server: settings.VITE_ENDPOINT_AUTH,
      constructor: settings.VITE_CAPTCHA_CONSTRUCTOR,
      appId: settings.VITE_CAPTCHA_APP_ID,
      formAppId: settings.VITE_CAPTCHA_FORM_APP_ID,
      origin: listener === 'top' ? settings.VITE_CAPTCHA_WEB_ORIGIN : '',
      listener,
    }
    const template = readFileSync(new URL('../src/captcha/page.html', import.meta.url), 'utf8')
    return template.replace(`'%SETTINGS%'`, () => JSON.stringify(values).replaceAll('<', '\\u003c'))
  }

  return {
    name: 'captcha-pages',
    configResolved(config) {
      base = config.base
      settings = readSettings(config.env)
    },

    configureServer({ middlewares }) {
      for (const [path, listener] of Object.entries(listeners))
        middlewares.use(base + path, (_, answer) => {
          answer.setHeader('content-type', 'text/html').end(write(listener))
        })
    },

    generateBundle() {
      for (const [fileName, listener] of Object.entries(listeners))
        this.emitFile({ type: 'asset', fileName, source: write(listener) })
    },
  }
}
