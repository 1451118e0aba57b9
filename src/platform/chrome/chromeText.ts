import { inject, type InjectionKey } from 'vue'

/** Gives the words of a text that may hold a key between percent signs. */
export type ChromeText = (text: string) => string

export const chromeTextKey: InjectionKey<ChromeText> = Symbol('chrome text')

export function useChromeText(): ChromeText {
  return inject(chromeTextKey, (text) => text)
}

/** A colour as it stands, or the theme variable that "@name" names. */
export function chromeColor(color: string | undefined): string | undefined {
  return color?.startsWith('@') ? `var(--${color.slice(1)})` : color
}
