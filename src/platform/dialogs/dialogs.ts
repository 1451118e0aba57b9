import { reactive, shallowReactive } from 'vue'
import { shieldLastTap } from '../pages/secondTap'
import { addBackHandler, topPage } from '../pages/stack'

export interface ToastOptions {
  /** Milliseconds; 1500 when not given. */
  duration?: number
  icon?: 'success'
}

export interface ModalOptions {
  title?: string
  /** Shown as text, never as HTML. */
  content?: string
  /** For what is longer than a question. */
  align?: 'left'
  confirmText?: string
  cancelText?: string
  /** Confirming loses or deletes something. */
  danger?: boolean
  /** False leaves only the confirming button. */
  showCancel?: boolean
  /** A tap outside counts as cancelling. */
  closeOnOutsideTap?: boolean
  /** It is about the page on top: when that closes by itself, there is nothing left to ask. */
  endsWithPage?: boolean
}

export interface ActionSheetOptions {
  title?: string
  items: readonly { text: string; color?: string }[]
  cancelText?: string
}

export interface Open<Options, Result> {
  id: number
  options: Options
  answer(result: Result): void
  /** The user wants to leave without an answer. */
  dismiss(): void
}

/** Blocks one page. */
export interface LoadingRing {
  text: string
  pageId?: number
  end(): void
}

/** What the app's dialog layer shows right now. */
export const dialogs = reactive({
  toast: undefined as { id: number; text: string; icon?: 'success'; isHigh: boolean } | undefined,
  rings: [] as LoadingRing[],
})
export const modals = shallowReactive<Open<ModalOptions, boolean>[]>([])
export const actionSheets = shallowReactive<Open<ActionSheetOptions, number>[]>([])

let shown = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined
let inMiddle = 0

/** A short text that goes away by itself and replaces the one before it. */
export function toast(text: string, { duration = 1500, icon }: ToastOptions = {}) {
  clearTimeout(toastTimer)
  dialogs.toast = { id: ++shown, text, icon, isHigh: inMiddle > 0 }
  toastTimer = setTimeout(() => (dialogs.toast = undefined), duration)
}

/** For a dialog in the middle: a toast makes room for it, and stays there when it closes. Gives the place back. */
export function takeMiddle() {
  inMiddle++
  if (dialogs.toast) dialogs.toast.isHigh = true
  return () => void inMiddle--
}

/** For a text that stands on the page by now. */
export function endToast(text: string) {
  if (dialogs.toast?.text === text) dialogs.toast = undefined
}

/** Blocks the page on top until the ring is ended. Other pages may have rings of their own meanwhile. */
export function showLoading(text = ''): LoadingRing {
  // What was said about the attempt before would stand beside the outcome of this one.
  dialogs.toast = undefined
  const ring = reactive({
    text,
    pageId: topPage.value?.id,
    end() {
      dialogs.rings = dialogs.rings.filter((other) => other !== ring)
      // For less long than usual: the button that steps from record to record is soon tapped again.
      shieldLastTap(500)
    },
  })
  dialogs.rings.push(ring)
  return ring
}

/** Asks the user; true when confirmed. Without a cancel button it stays until then. */
export function showModal(options: ModalOptions): Promise<boolean> {
  const answer = open(modals, options, options.showCancel === false ? undefined : false)
  if (options.endsWithPage) void answer.then(topPage.value?.events.on('unload', modals.at(-1)!.dismiss))
  return answer
}

/** Lets the user choose; the index of the chosen item, or -1 when none was. */
export function showActionSheet(options: ActionSheetOptions): Promise<number> {
  return open(actionSheets, options, -1)
}

/** Puts something above the pages that the user answers, or leaves by the phone's Back. */
export function open<Options, Result>(
  layer: Open<Options, Result>[],
  options: Options,
  resultWithoutAnswer: Result | undefined,
): Promise<Result> {
  return new Promise((resolve) => {
    const entry: Open<Options, Result> = {
      id: ++shown,
      options,
      answer(result) {
        const at = layer.indexOf(entry)
        if (at >= 0) layer.splice(at, 1)
        giveBackUp?.()
        resolve(result)
      },
      dismiss() {
        if (resultWithoutAnswer !== undefined) entry.answer(resultWithoutAnswer)
      },
    }
    layer.push(entry)

    // The phone's Back is meant for the dialog, not for the page below it.
    const giveBackUp =
      topPage.value &&
      addBackHandler(topPage.value, () => {
        entry.dismiss()
        return true
      })
  })
}
