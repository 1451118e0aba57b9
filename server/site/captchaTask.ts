import { readFileSync } from 'node:fs'
import type { Language } from '../base/language.ts'

const template = readFileSync(new URL('captchaTask.html', import.meta.url), 'utf8')

const texts = {
  title: {
    'en-US': 'Tap the right answer',
    id: 'Ketuk jawaban yang benar',
    'zh-HK': '請點選正確答案',
    'zh-CN': '请点选正确答案',
  },
  again: {
    'en-US': 'Not quite. Try this one',
    id: 'Belum tepat. Coba yang ini',
    'zh-HK': '答案不正確，請再試一次',
    'zh-CN': '答案不正确，请再试一次',
  },
  failed: {
    'en-US': 'No connection. Tap to try again',
    id: 'Tidak ada koneksi. Ketuk untuk mencoba lagi',
    'zh-HK': '無法連線，點擊重試',
    'zh-CN': '无法连接，点击重试',
  },
  close: { 'en-US': 'Close', id: 'Tutup', 'zh-HK': '關閉', 'zh-CN': '关闭' },
}

/** What the service shows in a frame. The nonce lets its own script and style run, and no others. */
export function captchaTask(language: Language, nonce: string): string {
  const values: Record<string, string> = {
    nonce,
    language,
    ...Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text[language]])),
  }
  return template.replace(/%(\w+)%/g, (whole, name: string) => values[name] ?? whole)
}
