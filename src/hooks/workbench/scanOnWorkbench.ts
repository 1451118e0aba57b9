import { t } from '@/locales'
import { openOutside, openPage, scanCode, showModal, toast } from '@/platform'
import { readScannedLink } from '../share/scannedLink'

/** Goes where a code of ours leads. Shows what others say; a web address can be opened. */
export async function scanOnWorkbench() {
  const text = await scanCode()
  if (!text) return
  const page = readScannedLink(text)
  if (page === 'invalid') return toast(t('uniApp.invalidURL'))
  if (page) return void openPage(page)

  // Printed addresses often lack their scheme.
  const address = text.replace(/^www\.\S+$/i, 'http://$&')
  const isAddress = /^https?:\/\//i.test(address)
  const isConfirmed = await showModal({
    title: t('uniApp.scanResult'),
    content: text,
    confirmText: isAddress ? t('button.open') : undefined,
    showCancel: isAddress,
  })
  if (isAddress && isConfirmed) openOutside(address)
}
