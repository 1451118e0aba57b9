import { computed, watchEffect } from 'vue'
import { isColor } from '@/core/colors'
import { phoneTheme, setStyleVariables, type ThemeName } from '@/platform'
import { useThemeStore } from '@/stores/theme'
import './styles/base.css'
import './styles/classes.css'
import './styles/vant.css'

/** The colours an application's icon can take. They stay the same in both themes. */
export const applicationColors = {
  'app-color-theme-1': '#01A4F5',
  'app-color-theme-2': '#6FD102',
  'app-color-theme-3': '#04B378',
  'app-color-theme-4': '#00C0F5',
  'app-color-theme-5': '#4987F2',
  'app-color-theme-6': '#0F72BF',
  'app-color-theme-7': '#7378FF',
  'app-color-theme-8': '#BF20EB',
  'app-color-theme-9': '#FA5759',
  'app-color-theme-10': '#FFA238',
}

export const lightPalette = {
  ...applicationColors,
  primary: '#377BFF',
  mainColor: '#F2F3F5',
  cardColor: '#FFFFFF',
  tabbarColor: '#FFFFFF',
  mainText: '#1F2329',
  subText: '#616773',
  detailText: '#858D99',
  disabledText: '#B4B8BF',
  gapLine: '#DEE0E3',
  'grey-1': '#858D99',
  'grey-2': '#B4B8BF',
  'grey-4': '#B4B8BF',
  white: '#ffffff',
}

export type Palette = typeof lightPalette

export const darkPalette: Palette = {
  ...applicationColors,
  primary: '#377BFF',
  mainColor: '#000000',
  cardColor: '#1e1e1e',
  tabbarColor: '#161616',
  mainText: '#FFFFFF',
  subText: 'rgba(255,255,255,.8)',
  detailText: 'rgba(255,255,255,.65)',
  disabledText: 'rgba(255,255,255,.25)',
  gapLine: 'rgba(255,255,255,.13)',
  'grey-1': '#8E96A3',
  'grey-2': '#6B7079',
  'grey-4': '#6B7079',
  white: '#ffffff',
}

/** What title bars, tab bar and page grounds are drawn with. */
export const ThemeVariables = {
  light: {
    navBgColor: '#ffffff',
    navTxtStyle: 'black',
    bgColor: '#f5f6f7',
    tabFontColor: '#616773',
    tabSelectedColor: '#377BFF',
    tabBgColor: '#ffffff',
    tabBorderStyle: 'white',
    titleTxtStyle: '#1F2736',
  },
  dark: {
    navBgColor: '#000000',
    navTxtStyle: 'white',
    bgColor: '#000000',
    tabFontColor: '#bbb',
    tabSelectedColor: '#377BFF',
    tabBgColor: '#212121',
    tabBorderStyle: 'black',
    titleTxtStyle: '#ffffff',
  },
}

/**
 * Shades that keep text readable where the palette's own colours would be too faint:
 * "…Text" is text on a page or card, "…Fill" a ground under white text, "…Tint" a soft ground under "…Text". Those that
 * the palette has, too, take their place in style sheets.
 */
const shades = {
  light: {
    detailText: '#666D79',
    tabSelectedColor: '#2563E5',
    primaryText: '#2563E5',
    primaryFill: '#2C6BED',
    primaryTint: '#EBF1FF',
    dangerText: '#C9271B',
    dangerFill: '#D92D20',
    dangerTint: '#FEEFED',
    successText: '#0A7550',
    successTint: '#E6F6F0',
    warningText: '#A04A06',
    warningTint: '#FFF3E3',
    fillColor: '#F2F3F5',
    pressedColor: 'rgba(31,35,41,.06)',
  },
  dark: {
    tabSelectedColor: '#6C9EFF',
    primaryText: '#6C9EFF',
    primaryFill: '#2C6BED',
    primaryTint: '#1B2A4A',
    dangerText: '#FF7A70',
    dangerFill: '#D92D20',
    dangerTint: '#44201D',
    successText: '#4FCB9B',
    successTint: '#12352A',
    warningText: '#FFB266',
    warningTint: '#3F2A12',
    fillColor: '#2C2C2E',
    pressedColor: 'rgba(255,255,255,.08)',
  },
}

/** Colours that stored settings and widgets may name. The palette's names win over the older ones. */
export const kitColorTable: Readonly<Record<string, string>> = {
  red: '#ff2414',
  pink: '#ea2a6a',
  purple: '#9C27B0',
  'deep-purple': '#673AB7',
  indigo: '#3F51B5',
  blue: '#2196F3',
  'light-blue': '#03A9F4',
  cyan: '#00BCD4',
  teal: '#009688',
  green: '#4ec752',
  'light-green': '#8BC34A',
  lime: '#CDDC39',
  yellow: '#ffe814',
  amber: '#FFC107',
  orange: '#ffa114',
  'deep-orange': '#FF5722',
  brown: '#795548',
  'blue-grey': '#607D8B',
  grey: '#9E9E9E',
  black: '#000000',
  'grey-5': '#fafafa',
  'grey-3': '#eeeeee',
  'grey-darken-1': '#757575',
  'grey-darken-2': '#616161',
  'grey-darken-3': '#424242',
  'grey-darken-4': '#212121',
  'grey-darken-5': '#131313',
  'grey-darken-6': '#0a0a0a',
  ...lightPalette,
}

const palettes: Record<ThemeName, Palette> = { light: lightPalette, dark: darkPalette }

/** Follows the phone's theme: its colours become CSS variables, and its palette the theme store's. */
export function startTheme() {
  const { setStyle } = useThemeStore()
  watchEffect(() => {
    const name = phoneTheme.value
    setStyle(palettes[name])
    setStyleVariables({ ...palettes[name], ...ThemeVariables[name], ...shades[name] })
  })
}

/** For what is drawn without style sheets, such as charts. Everything else uses the CSS variables. */
export function UseTheme() {
  const store = useThemeStore()
  return { theme: phoneTheme, style: computed(() => store.style) }
}

/** The CSS colour for a colour or the name of one. Palette names follow the theme. What is no colour has none. */
export function cssColor(color: string): string
export function cssColor(color: string | undefined): string | undefined
export function cssColor(color: string | undefined) {
  if (color === undefined) return undefined
  if (Object.hasOwn(lightPalette, color)) return `var(--${color})`
  if (Object.hasOwn(kitColorTable, color)) return kitColorTable[color]
  return color.startsWith('var(--') || isColor(color) ? color : ''
}
