/** The phone, as the rest of the app sees it. */
export { copyText } from './device/clipboard'
export { appEvents } from './device/events'
export { downloads } from './device/downloads'
export { openFile, openOutside, saveFile } from './device/files'
export {
  hostLaunch,
  hostPackages,
  onHostEvent,
  quitApp,
  sendToHost,
  type HostLaunch,
  type PackageService,
} from './device/hostApp'
export { sendRequest, type HttpAnswer, type HttpRequest } from './device/http'
export { isForComposing, useCoveredHeight } from './device/keyboard'
export { oneWindowAtATime } from './device/locks'
export { fetchScript, OutdatedApp } from './device/scripts'
export { watchSight } from './device/sight'
export { storage, windowStorage } from './device/storage'
export { setStyleVariables } from './device/styleVariables'
export {
  hideKeyboard,
  isReachable,
  networkType,
  phoneDecimalSign,
  phoneTheme,
  pxToRpx,
  restartApp,
  rpxToPx,
  setPhoneTheme,
  systemInformation,
  wantsLessMotion,
  type SystemInformation,
  type ThemeName,
} from './device/system'
export { watchUnsaved } from './device/unsaved'

export { pageAddress, readAddress, type Destination, type PageAddress } from './pages/address'
export type { ChannelEnd } from './pages/channel'
export type { ButtonsOf, PageContract, PagePath } from './pages/contract'
export type { OpenedPage, TitleBarState } from './pages/page'
export type { Route, TabBarItem, TitleBarButton, TitleBarSearch } from './pages/route'
export { startNewerApp } from './pages/newerApp'
export {
  findRoute,
  goBack,
  hasPageBelow,
  markPlace,
  openPage,
  openPages,
  redirectTo,
  relaunch,
  requestBack,
  showAddress,
  startAddress,
  switchTab,
  topPage,
} from './pages/stack'
export { tapEnded } from './pages/tapEnd'
export { hasTyping } from './pages/typing'
export { usePage, type ButtonAction } from './pages/usePage'

export { tabBar } from './chrome/tabBar'
export {
  endToast,
  showActionSheet,
  showLoading,
  showModal,
  toast,
  type ActionSheetOptions,
  type LoadingRing,
  type ModalOptions,
  type ToastOptions,
} from './dialogs/dialogs'

export { closeCamera, openCamera, takePixels } from './media/camera'
export { chooseFiles, choosePictures } from './media/pictures'
export { currentPosition, type Position } from './media/position'
export { openScans, scanCode } from './media/scanner'
