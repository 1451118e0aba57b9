/*
 * Leads the user from a tap on an account setting to the page that carries the change out; nothing
 * about the account is changed here. Each action reads the account through the getter when it is
 * tapped, asks by action sheet or modal, and passes what the next page needs in its address. An
 * account without a password is sent to the reset page instead where a password comes first.
 * Cancelling is the one action that asks the server before it opens a page.
 */
import type { Account, UserProfile } from '@/api/types/users'
import { UserApi } from '@/api/UserApi'
import { t, type TextKey } from '@/locales'
import { openPage, pageAddress, showActionSheet, showModal, usePage } from '@/platform'
import { phrase } from '@/utils/phrase'
import { showWork } from '../common/showWork'
import { flowAddress } from './authFlow'

/** What people can do with their own account. Each action leads to the pages that carry it out. */
export function useAccountActions(account: () => Account & UserProfile) {
  const { isOnTop } = usePage()

  /** The addresses that the account has, for the pages to show. */
  function own() {
    // Missing addresses become '', so that the pages get a string for each of the four.
    const { mobilePrefix, mobile, phone, email } = account()
    return {
      mobilePrefix: mobilePrefix ?? '',
      mobile: mobile ?? '',
      phone: phone ?? '',
      email: email ?? '',
    }
  }

  async function changePassword() {
    // With no password there is nothing to validate, so the sheet is skipped.
    if (!account().hasPassword) return askToReset()
    if (!(await offer('uniApp.modifyPasswordTip', t('e.user.changePassWord')))) return
    const flow = { type: 'CHANGE_PASSWORD', comeFrom: 'changePSW' } as const
    openPage(flowAddress('/pages/auth/validate-password/index', flow))
  }

  async function changePhone() {
    // An empty phone counts as unbound: '' gives the wording of 'e.login.bind' and 'bindPhone', a
    // number gives 'button.revise' and 'changePhone'.
    const isBound = Boolean(account().phone)
    const action = phrase(t(isBound ? 'button.revise' : 'e.login.bind'), t('e.user.phone'))
    if (!(await offer('uniApp.modifyPhoneTip', action))) return
    openPage(
      flowAddress('/pages/settings/general/update', {
        ...own(),
        type: 'CHANGE_PHONE',
        accountType: 'PHONE',
        comeFrom: isBound ? 'changePhone' : 'bindPhone',
      }),
    )
  }

  async function changeEmail() {
    const isBound = Boolean(account().email)
    const action = phrase(t(isBound ? 'button.revise' : 'e.login.bind'), t('e.login.fields.email'))
    if (!(await offer('uniApp.modifyMailTip', action))) return
    // This concerns a first email only. An account that already has one may change it without a
    // password.
    if (!isBound && !account().hasPassword) return askForPasswordFirst()
    openPage(
      flowAddress('/pages/settings/general/bind-email', {
        ...own(),
        type: 'CHANGE_EMAIL',
        accountType: 'EMAIL',
        comeFrom: isBound ? 'editEmail' : 'bindEmail',
      }),
    )
  }

  async function cancelAccount() {
    const losses = (['closeTipLi1', 'closeTipLi2', 'closeTipLi3'] as const).map(
      (name) => `· ${t(`e.user.${name}`)}`,
    )
    const isRead = await showModal({
      title: t('uniApp.cancellationTitle'),
      content: [t('e.user.closeTip1'), ...losses].join('\n'),
      align: 'left',
    })
    // Declining leaves `check` false without any request.
    const check = isRead && (await showWork(UserApi.getInstance().checkCancellation()))
    // The user may have left while the server was asked; no modal or page may then open over
    // another one.
    if (!check || !isOnTop()) return
    if (!check.data.enable) return refuseOwner(check.data.teamCounts)
    const { phone, email } = own()
    openPage(pageAddress('/pages/auth/cancellation/index', { phone, email }))
  }

  return { changePassword, changePhone, changeEmail, cancelAccount }
}

/**
 * The sheet has a single entry, so index 0 is consent and any other answer is not.
 */
async function offer(title: TextKey, text: string): Promise<boolean> {
  return (await showActionSheet({ title: t(title), items: [{ text }] })) === 0
}

/** A first password is set in the same way as a forgotten one. */
async function askToReset() {
  const agreed = await showModal({
    title: t('auth.registers.tip'),
    content: t('uniApp.settingPassword'),
    confirmText: t('button.reset'),
  })
  if (agreed) openPage('/pages/auth/forget-password/index')
}

async function askForPasswordFirst() {
  const agreed = await showModal({
    title: phrase(t('common.setting'), t('uniApp.password')),
    content: t('uniApp.bindEmailBeforeSettingPassword'),
    confirmText: phrase(t('common.setting'), t('e.login.fields.password')),
  })
  // A second question follows here. The email isn't taken up again afterwards.
  if (agreed) await askToReset()
}

async function refuseOwner(teamCounts: number) {
  await showModal({
    title: t('e.user.closeAccount'),
    content: t('e.user.cannotCloseAccount', { field: teamCounts }),
    showCancel: false,
  })
}
