const typed = 'input:not([type="checkbox"], [type="radio"], [type="file"], [type="range"]), textarea'
const chosen = '[aria-haspopup="dialog"]'

/** What is typed or chosen after this text, on the same page or in the same drawer. */
export function findNextField(input: HTMLElement): HTMLElement | undefined {
  const fields = [
    ...(input.closest('[role="dialog"], main')?.querySelectorAll<HTMLInputElement>(`${typed}, ${chosen}`) ??
      []),
  ]
  return fields
    .slice(fields.indexOf(input as HTMLInputElement) + 1)
    .find((field) => !field.disabled && !field.readOnly && field.offsetParent)
}
