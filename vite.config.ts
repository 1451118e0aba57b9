import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { captchaPages } from './scripts/captchaPages.ts'
import { compileHints } from './scripts/compileHints.ts'
import { compressAssets } from './scripts/compressAssets.ts'
import { responsivePixels } from './scripts/postcss-rpx.ts'
import { contentPolicy } from './scripts/contentPolicy.ts'
import { fetchParts } from './scripts/fetchParts.ts'
import { keepFormerFiles } from './scripts/keepFormerFiles.ts'
import { nameApp } from './scripts/nameApp.ts'
import { preloadStart } from './scripts/preloadStart.ts'
import { scriptGroups } from './scripts/scriptGroups.ts'

// Tests try the app as it comes, whatever it is built with here.
const isTest = process.env.VITEST !== undefined
const settings = Object.keys(process.env).filter((name) => name.startsWith('VITE_'))
if (isTest) for (const name of settings) delete process.env[name]

const localServer = process.env.VITE_LOCAL_SERVER ?? 'http://127.0.0.1:4100'

export default defineConfig({
  base: '/m/',
  envDir: isTest ? false : undefined,
  plugins: [
    vue(),
    captchaPages(),
    fetchParts(),
    nameApp(),
    preloadStart(),
    contentPolicy(),
    compileHints(),
    compressAssets(),
    keepFormerFiles(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  css: { postcss: { plugins: [responsivePixels()] } },
  build: {
    // The oldest browsers that have all of what the style sheets ask for.
    target: ['safari15.4', 'chrome105', 'firefox125'],
    manifest: true,
    // A link that failed would never be tried again.
    modulePreload: {
      polyfill: false,
      resolveDependencies: (_file, files, { hostType }) => (hostType === 'js' ? files : []),
    },
    // A phone fetches one style sheet for all pages sooner than several for one.
    cssCodeSplit: false,
    chunkSizeWarningLimit: 900,
    rolldownOptions: { output: { codeSplitting: { groups: scriptGroups() } } },
  },
  // In one piece: a phone would ask for each part after the one before it.
  worker: { format: 'es', rolldownOptions: { output: { codeSplitting: false } } },
  server: {
    host: '127.0.0.1',
    port: 4000,
    strictPort: true,
    // Everything that isn't the app itself belongs to the platform's server.
    proxy: { '^/(?!m/)': localServer },
  },
  test: {
    reporters: ['default', './scripts/closingLine.ts'],
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,server,scripts}/**/*.test.ts'],
          environment: 'node',
          testTimeout: 30_000,
          hookTimeout: 30_000,
          // The users of the tests are in Hong Kong.
          env: { TZ: 'America/New_York' },
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          env: { TZ: 'America/New_York' },
          globalSetup: './e2e/setup.ts',
          expect: { poll: { timeout: 10_000 } },
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
})
