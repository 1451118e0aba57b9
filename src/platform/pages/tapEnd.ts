let lift = () => {}
let lifted = Promise.resolve()

const listen = (event: string, listener: () => void) => window.addEventListener(event, listener, true)
listen('pointerdown', () => (lifted = new Promise((resolve) => (lift = resolve))))
listen('pointerup', () => lift())
listen('pointercancel', () => lift())

/**
 * Resolves when the tap that is under way has done what it means. For whatever changes as a field loses the focus: that
 * happens before the click, whose target must not move away under the finger.
 */
export async function tapEnded() {
  await lifted
  await new Promise((resolve) => setTimeout(resolve))
}
