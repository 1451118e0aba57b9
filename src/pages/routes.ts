/*
 * Builds the route table and the items of the tab bar. `pages` holds the settings of each path in
 * the contract and is typed by `RouteOf`, so a page that is missing or unknown here doesn't
 * compile; `routes` then turns each entry into an object that carries its path. Buttons that
 * several pages show are defined once and reused, with a page's own fields after the spread. Texts
 * between percent signs are keys to translate, and a colour that begins with `@` names a theme
 * variable.
 */
import type { PageContract, Route, TabBarItem, TitleBarButton } from '@/platform'
import type { Pages } from '@/platform/pages/contract'

const more = { id: 'MORE' as const, text: '\ue643', label: '%common.more%', fontSize: 20 }
/**
 * The worksheet table spreads this and then sets `id: 'HOME'`. The order matters: with the spread
 * last, the id would be `CLOSE` again, which that page's contract doesn't name. The page for a new
 * record only moves it to the left, and the sub-form takes it unchanged.
 */
const close = {
  id: 'CLOSE' as const,
  text: '\ue76a',
  label: '%button.close%',
  fontSize: 20,
  color: '@titleTxtStyle',
}
/**
 * Has no size of its own, so each page adds one after the spread: 22 on the workbench, 20 in the
 * approvals.
 */
const search = {
  id: 'SEARCH' as const,
  text: '\ue76b',
  label: '%button.search%',
  color: '@titleTxtStyle',
}
/**
 * The same object, not a copy, stands in the lists of the worksheet table and of the custom pages,
 * and so does `change`. Altering a field for one page at run time would alter it for the other;
 * spread it first to vary it.
 */
const chart = {
  id: 'CHART' as const,
  text: '\ue64c',
  label: '%e.worksheetChart.title%',
  fontSize: 20,
  color: '@titleTxtStyle',
}
/**
 * Both pages that list this need `CHANGE` in their contracts, or their entries below stop
 * compiling.
 */
const change = {
  id: 'CHANGE' as const,
  text: '\ue67c',
  label: '%uniApp.tabWorksheet%',
  fontSize: 20,
  color: '@titleTxtStyle',
}

/** Which of them are offered shows only with the record. */
const recordButtons = [
  {
    id: 'CANCEL' as const,
    text: '%button.cancel%',
    side: 'left' as const,
    autoWidth: true,
    color: '@navBgColor',
    hidden: true,
  },
  { id: 'SAVE' as const, text: '%button.save%', autoWidth: true, color: '@navBgColor', hidden: true },
  { ...more, color: '@tabSelectedColor', hidden: true },
  {
    id: 'FLOW' as const,
    text: '\ue785',
    label: '%e.workflow.process%',
    fontSize: 20,
    color: '@titleTxtStyle',
    hidden: true,
  },
]

/**
 * Leaves out `path`, which the key in `pages` gives, and narrows the button ids to those of the
 * page's contract. `pages/worksheets/index` accepts `MORE` and `CREATE`, so `CHART` there is a
 * type error. Where the contract says `never`, no button fits at all. The check goes one way: an
 * id that the contract names but the route doesn't offer passes unnoticed, since `buttons` is
 * optional.
 */
type RouteOf<Contract extends PageContract> = Omit<Route, 'path' | 'buttons'> & {
  buttons?: (TitleBarButton & { id: Contract['buttons'] })[]
}

/** How every page of the app looks from outside. What passes between pages stands in `contracts.ts`. */
const pages: { [Name in keyof Pages]: RouteOf<Pages[Name]> } = {
  'pages/launch/index': { titleBar: 'own', quit: true },
  'pages/workbench/home/index': {
    tab: 1,
    quit: true,
    titleBar: 'default',
    pullDownRefresh: true,
    buttons: [
      { id: 'TEAM', text: '', side: 'left', autoWidth: true, fontSize: 17, color: '@titleTxtStyle' },
      { id: 'ADD', text: '\ue6f9', label: '%common.addTo%', fontSize: 22, color: '@titleTxtStyle' },
      { id: 'SCAN', text: '\ue687', label: '%uniApp.scanner.title%', fontSize: 22, color: '@titleTxtStyle' },
      { ...search, fontSize: 22 },
    ],
  },
  'pages/search/index': { titleBar: 'own' },
  'pages/workbench/search/index': { titleBar: 'own' },

  'pages/settings/home/index': { tab: 2, quit: true, titleBar: 'transparent' },
  'pages/settings/personal/index': { titleBar: 'default' },
  'pages/settings/general/index': { titleBar: 'default' },
  'pages/settings/general/update': { titleBar: 'own', confidential: true, resumes: true },
  'pages/settings/general/bind-email': { titleBar: 'own', confidential: true, resumes: true },
  'pages/settings/system/index': { titleBar: 'default', title: '%pages.settings.system%' },
  'pages/settings/system/site-setting': { titleBar: 'own', open: true },
  'pages/settings/about/index': { titleBar: 'default' },
  'pages/settings/about/service-agreement': { titleBar: 'default', open: true },
  'pages/settings/about/privacy-policy': { titleBar: 'default', open: true },
  'pages/settings/language/index': { titleBar: 'default', title: '%pages.settings.language%' },
  'pages/settings/team-management/index': {
    titleBar: 'default',
    buttons: [{ id: 'JOIN', text: '%button.join%', autoWidth: true, color: '@primaryText' }],
  },
  'pages/settings/team-management/info': { titleBar: 'default' },
  'pages/settings/team-management/more-settings': { titleBar: 'default' },

  'pages/message/home/index': {
    tab: 0,
    quit: true,
    titleBar: 'default',
    title: '%pages.message.title%',
    titleAlign: 'left',
    pullDownRefresh: true,
    buttons: [
      {
        id: 'READ',
        text: '\ue6bc %pages.message.allRead%',
        fontSize: 12,
        color: '@subText',
        autoWidth: true,
      },
    ],
  },

  'pages/teams/contacts': {
    titleBar: 'default',
    titleAlign: 'left',
    buttons: [
      {
        id: 'ADD',
        text: '\ue76c',
        label: '%common.addTo%',
        fontSize: 22,
        color: '@titleTxtStyle',
        autoWidth: true,
      },
    ],
  },
  'pages/teams/invite': { titleBar: 'own' },
  'pages/teams/add-department': { titleBar: 'own' },

  'pages/auth/login/password/index': { titleBar: 'own', open: true },
  'pages/auth/login/phone/index': { titleBar: 'own', open: true },
  'pages/auth/register/index': { titleBar: 'own', open: true },
  'pages/auth/verificaontion-code/index': { titleBar: 'own', open: true, confidential: true, resumes: true },
  'pages/auth/forget-password/index': { titleBar: 'own', open: true, confidential: true, resumes: true },
  'pages/auth/reset-password/index': {
    titleBar: 'transparent',
    open: true,
    confidential: true,
    resumes: true,
  },
  'pages/auth/set-name/index': { titleBar: 'transparent' },
  'pages/auth/set-password/index': { titleBar: 'transparent', confidential: true, resumes: true },
  'pages/auth/validate-password/index': { titleBar: 'own', confidential: true, resumes: true },
  'pages/auth/mobile-prefix-list/index': { titleBar: 'default', open: true },
  'pages/auth/captcha/index': { titleBar: 'none', open: true, confidential: true },
  'pages/auth/cancellation/index': { titleBar: 'own', confidential: true, resumes: true },

  'pages/organization/list/index': { titleBar: 'transparent' },
  'pages/organization/create/index': { titleBar: 'own' },
  'pages/organization/invited/index': { titleBar: 'own' },
  'pages/use-agreement/index': { titleBar: 'default', open: true },

  'pages/worksheets/index': {
    titleBar: 'default',
    search: { placeholder: '%button.search%' },
    buttons: [
      { ...more, color: '@navBgColor' },
      { id: 'CREATE', text: '\ue76d', label: '%button.create%', fontSize: 20, color: '@navBgColor' },
    ],
  },
  'pages/worksheets/worksheet-table/index': {
    titleBar: 'default',
    buttons: [{ ...close, id: 'HOME', fontSize: 22, side: 'left' }, chart, change],
  },
  'pages/worksheets/worksheet-table/custom-pages': { titleBar: 'default', buttons: [chart, change] },
  'pages/worksheets/worksheet-table/settings': { titleBar: 'default' },
  'pages/worksheets/worksheet-table/table': { titleBar: 'transparent', wide: true },
  'pages/worksheets/worksheet-form/index': { titleBar: 'default', buttons: recordButtons },
  'pages/worksheets/worksheet-form/create': {
    titleBar: 'default',
    buttons: [{ ...close, side: 'left' }],
  },
  'pages/worksheets/worksheet-form/subForm': {
    titleBar: 'default',
    // After a reload it leads a visitor back to the form that the row belongs to.
    open: true,
    hideBackButton: true,
    buttons: [close],
  },
  'pages/worksheets/worksheet-chart/index': { titleBar: 'default' },
  'pages/worksheets/worksheet-share/form': { titleBar: 'own' },
  'pages/worksheets/video-preview': { titleBar: 'default', open: true },
  'pages/worksheets/rich-text-editor/index': { titleBar: 'default', open: true },
  'pages/worksheets/download-file/index': { titleBar: 'default', open: true },

  'pages/approval-processes/index': {
    titleBar: 'default',
    title: '%pages.approval.title%',
    buttons: [{ ...search, fontSize: 20 }],
  },
  'pages/approval-processes/approval': {
    titleBar: 'own',
    title: '%pages.approval.title%',
    fixedContent: true,
  },

  'pages/download/index': { titleBar: 'own', open: true },
  'pages/download-file/index': { titleBar: 'own', open: true },

  'pages/share/view/index': { titleBar: 'default' },
  'pages/share/public/view/index': { titleBar: 'default', open: true },
  'pages/share/record/index': { titleBar: 'default', buttons: recordButtons },
  'pages/share/public/record/index': { titleBar: 'default', open: true },
  'pages/share/form/index': { titleBar: 'default', open: true },
  'pages/scan-code/redirect': { titleBar: 'transparent', open: true },
  'pages/scan-code/download': { titleBar: 'default', open: true },
}

/**
 * The entry for `pages/launch/index` becomes `{ path: 'pages/launch/index', titleBar: 'own', quit:
 * true }`. The spread can't overwrite the path, because `RouteOf` has none. The copy is shallow,
 * so both routes that use `recordButtons` still share one array.
 */
export const routes: Route[] = Object.entries(pages).map(([path, route]) => ({ path, ...route }))

/**
 * The order agrees with the `tab` numbers above: 0 for messages, 1 for the workbench, 2 for
 * settings. Whoever moves an item here has to change those numbers too, as well as the indexes
 * passed to `tabBar`, which finds items by position.
 */
export const tabBarItems: TabBarItem[] = [
  { path: 'pages/message/home/index', icon: '\ue6b1', text: '%tabbar.message%' },
  { path: 'pages/workbench/home/index', icon: '\ue6b2', text: '%tabbar.workbench%' },
  { path: 'pages/settings/home/index', icon: '\ue6b3', text: '%tabbar.setting%' },
]
