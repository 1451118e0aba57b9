/** These run in the browser, so each stands for itself. */

/** The latest button, link or input with that name, on the page or above it; else one whose name holds it. */
export function findNamed(name: string): Element | undefined {
  const layers = document.querySelectorAll('.page:not(.page-below), .dialogs')
  const controls = Array.from(layers, (layer) => [
    ...layer.querySelectorAll<HTMLInputElement>('a, button, input, textarea, [role=button]'),
  ])
  const named = controls
    .flat()
    .filter((control) => control.getClientRects().length)
    .map((control) => {
      const label = control.getAttribute('aria-label') ?? control.labels?.[0]?.innerText
      return { control, name: (label || control.placeholder || control.innerText).trim() }
    })
  const found =
    named.findLast((each) => each.name === name) ?? named.findLast((each) => each.name.includes(name))
  return found?.control
}

/** Answers each question for a file as the phone's own sheet would. */
export function answerWithFile(name: string) {
  document.addEventListener(
    'click',
    (event) => {
      const input = event.target as HTMLInputElement
      if (input.type !== 'file') return
      event.preventDefault()
      const chosen = new DataTransfer()
      chosen.items.add(new File(['Bring the keys.'], name, { type: 'text/plain' }))
      input.files = chosen.files
      input.dispatchEvent(new Event('change'))
    },
    true,
  )
}
