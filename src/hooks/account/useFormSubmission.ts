import type { PendingForm } from './authFlow'
import type { CaptchaResult } from '@/api/types/auth'
import { goBack, usePage } from '@/platform'
import { sendAnswer } from '../share/sendAnswer'

/** Sends a public form whose captcha is solved; its page below tells the rest. No address ever holds what was filled in. */
export function useFormSubmission() {
  const { channel, isOnTop } = usePage<'/pages/auth/captcha/index'>()

  return async function submit({ form, key }: PendingForm, { randstr, ticket }: CaptchaResult) {
    const isSent = await sendAnswer({ ...form, captchaToken: randstr, captchaAuthenticate: ticket }, key)
    if (isOnTop()) goBack()
    if (isSent) channel.emit('answerSent', undefined)
  }
}
