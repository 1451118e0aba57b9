import { clientConfig } from '@/config/clientConfig'
import { t } from '@/locales'
import { oneWindowAtATime, showModal, toast } from '@/platform'
import { AuthApi } from '../AuthApi'
import { RequestFailure } from './requestFailure'
import { session, type TokenRecord } from './session'

const endedSessions = ['Offline user session not found', 'Invalid refresh token']

let refreshing: Promise<TokenRecord | undefined> | undefined
let ending: Promise<boolean> | undefined

/** Ends when the user has read that they have to sign in again. */
export const whileSessionEnds = () => ending

/**
 * Every refresh replaces the refresh token too, so all clients and all windows share the one that is under way. A token
 * that has been replaced since it was refused is not renewed again. It never rejects.
 */
export function refreshAccessToken(refused?: string): Promise<TokenRecord | undefined> {
  refreshing ??= oneWindowAtATime('refreshToken', () => refresh(refused)).then((token) => {
    refreshing = undefined
    return token
  })
  return refreshing
}

async function refresh(refused: string | undefined): Promise<TokenRecord | undefined> {
  if (ending) return undefined
  const token = session.latestToken()
  if (!token?.refreshToken) {
    session.logout()
    return undefined
  }
  if (token.accessToken !== refused) return token

  try {
    const answer = await AuthApi.getInstance().refreshToken({
      client_id: clientConfig.VITE_CLIENT_ID,
      grant_type: 'refresh_token',
      scope: 'openid offline_access',
      refresh_token: token.refreshToken,
    })
    const isStillSignedIn = session.token()?.refreshToken === token.refreshToken
    return isStillSignedIn ? session.saveToken(answer) : undefined
  } catch (failure) {
    if (!(failure instanceof RequestFailure)) throw failure
    // Where windows can't take turns, another one may have been faster.
    const latest = session.latestToken()
    if (latest && latest.refreshToken !== token.refreshToken) return latest
    void explain(failure, token.refreshToken)
    return undefined
  }
}

/** Only some refusals end the session. After others, such as a lost connection, the user can try again. */
async function explain({ body, words }: RequestFailure, refused: string) {
  const { message, error, error_description, data } = body
  const reason = data?.error_description ?? error_description ?? ''
  if (endedSessions.includes(reason)) {
    ending = showModal({ title: t('common.notice'), content: t('auth.expired'), showCancel: false })
    await ending
    ending = undefined
    // The user may have signed in again in another window before they read this.
    const latest = session.latestToken()
    if (!latest || latest.refreshToken === refused) session.logout()
  } else if (error === 'invalid_grant' || message?.includes('invalid_grant')) {
    session.logout()
  } else {
    toast(words, { duration: 3000 })
  }
}
