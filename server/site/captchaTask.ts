/*
 * Builds the captcha page by filling the named gaps of an HTML template with the nonce, the
 * language and the texts in that language. The template is read once, when the module loads, so a
 * changed one shows only after a restart.
 */
import { readFileSync } from 'node:fs'
import type { AppLocale } from '../../src/core/context.ts'

const template = readFileSync(new URL('captchaTask.html', import.meta.url), 'utf8')

const texts = {
  title: {
    'en-us': 'Tap the right answer',
    id: 'Ketuk jawaban yang benar',
    'zh-hk': '請點選正確答案',
    'zh-cn': '请点选正确答案',
  },
  again: {
    'en-us': 'Not quite. Try this one',
    id: 'Belum tepat. Coba yang ini',
    'zh-hk': '答案不正確，請再試一次',
    'zh-cn': '答案不正确，请再试一次',
  },
  failed: {
    'en-us': 'No connection. Tap to try again',
    id: 'Tidak ada koneksi. Ketuk untuk mencoba lagi',
    'zh-hk': '無法連線，點擊重試',
    'zh-cn': '无法连接，点击重试',
  },
  close: { 'en-us': 'Close', id: 'Tutup', 'zh-hk': '關閉', 'zh-cn': '关闭' },
}

/** What the service shows in a frame. The nonce lets its own script and style run, and no others. */
export function captchaTask(language: AppLocale, nonce: string): string {
  // Each key of the texts is also a gap's name: for 'id', %close% becomes 'Tutup'.
  const values: Record<string, string> = {
    nonce,
    language,
    ...Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text[language]])),
  }
  // A name without a value stays as it stands, percent signs included.
  return template.replace(/%(\w+)%/g, (whole, name: string) => values[name] ?? whole)
}
