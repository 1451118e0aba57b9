import { readonly, ref } from 'vue'
import { decimalSignOf } from '@/core/numbers'
import { hostLaunch } from './hostApp'
import { storage } from './storage'
import { forgetUnsaved } from './unsaved'

export type ThemeName = 'light' | 'dark'

export interface SystemInformation {
  /** The phone's language, such as "zh-HK". */
  osLanguage: string
  /** The app that hosts this one in its web view; empty in a browser. */
  hostName: string
  theme: ThemeName
  browserName: string
  deviceType: 'phone' | 'tablet' | 'pc'
  osName: string
}

const darkScheme = window.matchMedia('(prefers-color-scheme: dark)')
const theme = ref<ThemeName>(hostLaunch()?.theme ?? (darkScheme.matches ? 'dark' : 'light'))
darkScheme.addEventListener('change', (event) => (theme.value = event.matches ? 'dark' : 'light'))

/** The theme that the phone, or the app that hosts this one, has chosen. */
export const phoneTheme = readonly(theme)

/** For a host app that names its own theme. */
export function setPhoneTheme(name: ThemeName) {
  theme.value = name
}

/** For movements that no style sheet draws. */
export function wantsLessMotion() {
  return window.matchMedia('(prefers-reduced-motion: reduce)').matches
}

let frame: HTMLElement | undefined

/** The element that the app is drawn in. On a desktop it is narrower than the window. */
export function setAppFrame(element: HTMLElement | undefined) {
  frame = element
}

function appWidth() {
  return frame?.clientWidth ?? window.innerWidth
}

export function systemInformation(): SystemInformation {
  const agent = navigator.userAgent
  return {
    osLanguage: hostLaunch()?.language ?? navigator.language ?? '',
    hostName: hostLaunch()?.hostName ?? '',
    theme: theme.value,
    browserName: firstMatch(agent, {
      wechat: /MicroMessenger|WxWork/i,
      edge: /Edg/,
      firefox: /Firefox/,
      chrome: /Chrome|CriOS/,
      safari: /Safari/,
    }),
    deviceType: /iPad|Tablet/.test(agent) ? 'tablet' : /Mobi|Android|iPhone/.test(agent) ? 'phone' : 'pc',
    osName: firstMatch(agent, {
      android: /Android/,
      ios: /iPhone|iPad/,
      windows: /Windows/,
      macos: /Mac OS/,
      linux: /Linux/,
    }),
  }
}

/** What the phone's language writes before decimals. */
export const phoneDecimalSign = () => decimalSignOf(navigator.language || undefined)

/** Loads the app anew, from its first page, whatever is unsaved. */
export function restartApp() {
  forgetUnsaved()
  storage.close()
  // Browsers keep the page that is left here, and Back would bring it to life: with the pages of the former user.
  document.body.hidden = true
  window.addEventListener('pageshow', restartApp)
  window.location.replace(import.meta.env.BASE_URL)
}

/** Leaves the field that the user is typing in. */
export function hideKeyboard() {
  const place = document.activeElement
  // It belongs to fields. A button keeps the focus.
  if (place instanceof HTMLElement && !place.matches('button')) place.blur()
}

export function networkType(): 'none' | 'online' {
  return navigator.onLine ? 'online' : 'none'
}

/** Whether anything answers at an address, whatever it says. Nothing of the answer is fetched. */
export async function isReachable(address: string): Promise<boolean> {
  const controller = new AbortController()
  try {
    await fetch(address, { mode: 'no-cors', cache: 'no-store', signal: controller.signal })
    controller.abort()
    return true
  } catch {
    return false
  }
}

/** px for a number of responsive pixels, as style sheets have them. */
export function rpxToPx(rpx: number) {
  return rpx * Math.min(Math.max(appWidth() / 750, 0.5), 0.64)
}

export function pxToRpx(px: number) {
  return px / rpxToPx(1)
}

function firstMatch(text: string, patterns: Record<string, RegExp>) {
  return Object.keys(patterns).find((name) => patterns[name]!.test(text)) ?? 'other'
}
