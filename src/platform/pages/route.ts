/** A colour value, or a theme variable of the chrome such as "@titleTxtStyle". */
export type ChromeColor = string

export interface TitleBarButton {
  /** Tells the buttons of one bar apart. */
  id: string
  /** Words, glyphs of the icon font, or both. A key between percent signs is shown in the current language. */
  text: string
  /** Read aloud in place of a glyph. */
  label?: string
  /** Sizes are px. */
  fontSize?: number
  color?: ChromeColor
  side?: 'left' | 'right'
  /** As wide as its text, in place of one glyph. */
  autoWidth?: boolean
  hidden?: boolean
}

export interface TitleBarSearch {
  placeholder?: string
  value?: string
  disabled?: boolean
}

/** How a page looks from outside, as the app knows it before the page opens. */
export interface Route {
  /** The page's path, without a leading slash. */
  path: string
  /** Its place in the tab bar. Such a page is reached only by switching tabs. */
  tab?: number
  /** Going back from here leaves the app. */
  quit?: boolean
  /** default: the title bar; transparent: it appears as the page scrolls; own: the page draws one; none. */
  titleBar: 'default' | 'transparent' | 'own' | 'none'
  title?: string
  titleAlign?: 'left'
  buttons?: readonly TitleBarButton[]
  search?: TitleBarSearch
  hideBackButton?: boolean
  pullDownRefresh?: boolean
  /** Takes the whole window, however wide it is. */
  wide?: boolean
  /** The page itself does not scroll; its content does. */
  fixedContent?: boolean
  /** Its arguments hold codes, tickets or a person's contacts: they stay out of the address and the history. */
  confidential?: boolean
  /** The window keeps the arguments of a confidential page while it is on top, so a reload goes on with it. */
  resumes?: boolean
  /** Opens by its address without a signed-in user. */
  open?: boolean
}

export interface TabBarItem {
  path: string
  icon: string
  text: string
}
