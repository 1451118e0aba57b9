/** Sets CSS variables for the whole document, so that every style sheet can build on them. */
export function setStyleVariables(variables: Readonly<Record<string, string>>) {
  for (const [name, value] of Object.entries(variables)) {
    document.documentElement.style.setProperty(`--${name}`, value)
  }
}
