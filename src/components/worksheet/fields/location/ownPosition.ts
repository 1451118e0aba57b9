import { t } from '@/locales'
import { currentPosition, showModal, type Position } from '@/platform'
import { fetchPart } from '@/utils/latePart'

/** Several fields of a form may ask at once. */
let asked: Promise<Position | undefined> | undefined

/** Where the phone is, as the map counts. Undefined when the user or the phone refuses. */
export function findOwnPosition(): Promise<Position | undefined> {
  asked ??= locate().finally(() => (asked = undefined))
  return asked
}

async function locate() {
  try {
    const [{ longitude, latitude }, gcoord] = await Promise.all([
      currentPosition(),
      fetchPart(() => import('gcoord')),
    ])
    const { transform, WGS84, GCJ02 } = gcoord.default
    const [x, y] = transform([longitude, latitude], WGS84, GCJ02)
    return { longitude: round(x!), latitude: round(y!) }
  } catch (error) {
    console.warn('no position', error)
    return undefined
  }
}

/** To a tenth of a metre. */
const round = (degrees: number) => Number(degrees.toFixed(6))

let isExplained = false

/** Says what keeps the phone from being found. Only once: after a refusal, every new record would say it again. */
export function explainMissingPosition() {
  if (isExplained) return
  isExplained = true
  void showModal({ content: t('uniApp.openLocationServicesTips'), showCancel: false })
}
