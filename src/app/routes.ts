/*
 * Describes the app's pages as plain data, along with two addresses and the tab bar. Buttons that
 * several pages need are declared first, and the rows take them whole or spread them and override
 * single properties. Those spreads run while the module loads, so the parts have to stand above
 * `routes`. A page's path ties its row to the tab bar and the addresses, so a rename has to reach
 * each place that repeats it. The import is of types only and leaves nothing at run time, so
 * loading these tables doesn't load the platform code.
 */
import type { Route, TabBarItem, TitleBarButton } from '@/platform'

const more: TitleBarButton = { id: 'MORE', text: '\ue643', label: '%common.more%', fontSize: 20 }
/**
 * Without an id of its own. The table page spreads it and then sets id HOME, the left side and
 * size 22, which replaces the 20 below because the later property wins. The page that creates a
 * record only moves it to the left, and the sub-form page takes it unchanged and hides its back
 * button.
 */
const close: TitleBarButton = {
  text: '\ue76a',
  label: '%button.close%',
  fontSize: 20,
  color: '@titleTxtStyle',
}
/**
 * Id and size are left to the rows: the workbench adds id SEARCH and size 22, the approval list
 * only size 20.
 */
const search: TitleBarButton = { text: '\ue76b', label: '%button.search%', color: '@titleTxtStyle' }
/**
 * The table page and the custom page list this very object, not a copy, so changing it at run time
 * would change both definitions. A page that needs a difference has to spread it into a new
 * object, as rows do with `close`.
 */
const chart: TitleBarButton = {
  id: 'CHART',
  text: '\ue64c',
  label: '%e.worksheetChart.title%',
  fontSize: 20,
  color: '@titleTxtStyle',
}
/**
 * Find it by its id rather than its position: it is at index 2 on the table page, where HOME comes
 * first, but at index 1 on the custom page.
 */
const change: TitleBarButton = {
  id: 'CHANGE',
  text: '\ue67c',
  label: '%uniApp.tabWorksheet%',
  fontSize: 20,
  color: '@titleTxtStyle',
}

/**
 * The worksheet record page and the shared record page refer to this one array, so a button added,
 * removed or moved here affects both; the public record page has none of them. CANCEL and SAVE
 * show words and get `autoWidth`, while the two glyph buttons carry a label instead.
 */
const recordButtons: TitleBarButton[] = [
  { id: 'CANCEL', text: '%button.cancel%', side: 'left', autoWidth: true, color: '@navBgColor' },
  { id: 'SAVE', text: '%button.save%', autoWidth: true, color: '@navBgColor' },
  { ...more, color: '@tabSelectedColor' },
  { id: 'FLOW', text: '\ue785', label: '%e.workflow.process%', fontSize: 20, color: '@titleTxtStyle' },
]

/** Every page of the app. A page is a row here and a file at the same path. */
export const routes: Route[] = [
  { path: 'pages/launch/index', titleBar: 'own', quit: true },
  {
    path: 'pages/workbench/home/index',
    tab: 1,
    quit: true,
    titleBar: 'default',
    pullDownRefresh: true,
    buttons: [
      { id: 'TEAM', text: '', side: 'left', autoWidth: true, fontSize: 17, color: '@titleTxtStyle' },
      { id: 'ADD', text: '\ue6f9', label: '%common.addTo%', fontSize: 22, color: '@titleTxtStyle' },
      { id: 'SCAN', text: '\ue687', hidden: true, fontSize: 22, color: '@titleTxtStyle' },
      { ...search, id: 'SEARCH', fontSize: 22 },
    ],
  },
  { path: 'pages/search/index', titleBar: 'own' },
  { path: 'pages/update/index', titleBar: 'none', fixedContent: true },
  { path: 'pages/workbench/search/index', titleBar: 'own' },

  { path: 'pages/settings/home/index', tab: 2, quit: true, titleBar: 'transparent' },
  { path: 'pages/settings/personal/index', titleBar: 'default' },
  { path: 'pages/settings/general/index', titleBar: 'default' },
  { path: 'pages/settings/general/update', titleBar: 'own', confidential: true },
  { path: 'pages/settings/general/bind-email', titleBar: 'own', confidential: true },
  { path: 'pages/settings/system/index', titleBar: 'default', title: '%pages.settings.system%' },
  { path: 'pages/settings/system/site-setting', titleBar: 'own', open: true },
  { path: 'pages/settings/about/index', titleBar: 'default' },
  { path: 'pages/settings/about/service-agreement', titleBar: 'default', open: true },
  { path: 'pages/settings/about/privacy-policy', titleBar: 'default', open: true },
  { path: 'pages/settings/language/index', titleBar: 'default', title: '%pages.settings.language%' },
  {
    path: 'pages/settings/team-management/index',
    titleBar: 'default',
    buttons: [{ text: '%button.join%', autoWidth: true, color: '#377BFF' }],
  },
  { path: 'pages/settings/team-management/info', titleBar: 'default' },
  { path: 'pages/settings/team-management/more-settings', titleBar: 'default' },

  {
    path: 'pages/message/home/index',
    tab: 0,
    quit: true,
    titleBar: 'default',
    title: '%pages.message.title%',
    titleAlign: 'left',
    pullDownRefresh: true,
    buttons: [{ text: '\ue6bc %pages.message.allRead%', fontSize: 12, color: '#b4b8bf', autoWidth: true }],
  },

  {
    path: 'pages/teams/contacts',
    titleBar: 'default',
    titleAlign: 'left',
    buttons: [
      { text: '\ue76c', label: '%common.addTo%', fontSize: 22, color: '@titleTxtStyle', autoWidth: true },
    ],
  },
  { path: 'pages/teams/invite', titleBar: 'own' },
  { path: 'pages/teams/add-department', titleBar: 'own' },

  { path: 'pages/auth/login/password/index', titleBar: 'own', open: true },
  { path: 'pages/auth/login/phone/index', titleBar: 'own', open: true },
  { path: 'pages/auth/register/index', titleBar: 'own', open: true },
  { path: 'pages/auth/verificaontion-code/index', titleBar: 'own', open: true, confidential: true },
  { path: 'pages/auth/forget-password/index', titleBar: 'own', open: true, confidential: true },
  { path: 'pages/auth/reset-password/index', titleBar: 'transparent', open: true, confidential: true },
  { path: 'pages/auth/set-name/index', titleBar: 'transparent', quit: true },
  { path: 'pages/auth/set-password/index', titleBar: 'transparent' },
  { path: 'pages/auth/validate-password/index', titleBar: 'own' },
  { path: 'pages/auth/mobile-prefix-list/index', titleBar: 'default', open: true },
  { path: 'pages/auth/captcha/index', titleBar: 'none', open: true, confidential: true },
  { path: 'pages/auth/cancellation/index', titleBar: 'own', confidential: true },

  { path: 'pages/organization/list/index', titleBar: 'transparent', quit: true },
  { path: 'pages/organization/create/index', titleBar: 'own' },
  { path: 'pages/organization/invited/index', titleBar: 'own' },
  { path: 'pages/use-agreement/index', titleBar: 'default', open: true },

  {
    path: 'pages/worksheets/index',
    titleBar: 'default',
    search: { placeholder: '%button.search%' },
    buttons: [
      { ...more, color: '@navBgColor' },
      { id: 'CREATE', text: '\ue76d', label: '%button.create%', fontSize: 20, color: '@navBgColor' },
    ],
  },
  {
    path: 'pages/worksheets/worksheet-table/index',
    titleBar: 'default',
    buttons: [{ ...close, id: 'HOME', fontSize: 22, side: 'left' }, chart, change],
  },
  { path: 'pages/worksheets/worksheet-table/custom-pages', titleBar: 'default', buttons: [chart, change] },
  { path: 'pages/worksheets/worksheet-table/settings', titleBar: 'default' },
  { path: 'pages/worksheets/worksheet-table/table', titleBar: 'transparent' },
  { path: 'pages/worksheets/worksheet-form/index', titleBar: 'default', buttons: recordButtons },
  {
    path: 'pages/worksheets/worksheet-form/create',
    titleBar: 'default',
    buttons: [{ ...close, side: 'left' }],
  },
  {
    path: 'pages/worksheets/worksheet-form/subForm',
    titleBar: 'default',
    hideBackButton: true,
    buttons: [close],
  },
  { path: 'pages/worksheets/worksheet-chart/index', titleBar: 'default' },
  { path: 'pages/worksheets/worksheet-share/form', titleBar: 'own' },
  { path: 'pages/worksheets/video-preview', titleBar: 'default', open: true },
  { path: 'pages/worksheets/rich-text-editor/index', titleBar: 'default', open: true },
  { path: 'pages/worksheets/download-file/index', titleBar: 'default', open: true },

  {
    path: 'pages/approval-processes/index',
    titleBar: 'default',
    title: '%pages.approval.title%',
    buttons: [{ ...search, fontSize: 20 }],
  },
  {
    path: 'pages/approval-processes/approval',
    titleBar: 'own',
    title: '%pages.approval.title%',
    fixedContent: true,
  },

  { path: 'pages/download/index', titleBar: 'own', open: true },
  { path: 'pages/download-file/index', titleBar: 'own', open: true },

  { path: 'pages/share/view/index', titleBar: 'default' },
  { path: 'pages/share/public/view/index', titleBar: 'default', open: true },
  { path: 'pages/share/record/index', titleBar: 'default', buttons: recordButtons },
  { path: 'pages/share/public/record/index', titleBar: 'default', open: true },
  { path: 'pages/share/form/index', titleBar: 'default', open: true },
  { path: 'pages/scan-code/redirect', titleBar: 'transparent', open: true },
  { path: 'pages/scan-code/download', titleBar: 'default', open: true },
]

/**
 * The row in `routes` has the same path without the leading slash, so comparing the two means
 * adding or removing it first. That row is `open`, unlike the one of the home page.
 */
export const signInAddress = '/pages/auth/login/password/index'
/**
 * Leads to the row with `tab: 1`. The path is written out here, in `routes` and in `tabBarItems`,
 * and a rename has to change all three as well as the page's file.
 */
export const homeAddress = '/pages/workbench/home/index'

/**
 * The order agrees with the `tab` numbers in `routes`: messages 0, workbench 1, settings 2. An
 * entry moved without renumbering would leave a route's number pointing at another page's item. As
 * the message page has number 0, code that asks whether a route is a tab must compare with
 * undefined, since a plain truth test would miss it.
 */
export const tabBarItems: TabBarItem[] = [
  { path: 'pages/message/home/index', icon: '\ue6b1', text: '%tabbar.message%' },
  { path: 'pages/workbench/home/index', icon: '\ue6b2', text: '%tabbar.workbench%' },
  { path: 'pages/settings/home/index', icon: '\ue6b3', text: '%tabbar.setting%' },
]
