/*
 * Builds the demo's charts as ReportModel objects and a custom page that shows two of them next to
 * texts and views. Small helpers fill in what the charts have in common, and each list keeps the
 * charts of one place together. Finally seedReports stores the page and then the charts, whose
 * position follows from their place in the list. Page and charts are tied together by the page id
 * and the report ids alone.
 */
import type { CustomPageBlock } from '../../src/api/types/reports.ts'
import {
  ReportAxis,
  ReportDisplaySetUp,
  ReportModel,
  type ReportType,
} from '../../src/core/charts/reportModel.ts'
import type { Platform } from '../platform.ts'
import { addReport } from '../reports/stored.ts'
import { compare } from './applications/worksheet.ts'

const money = { unit: 'HK$', fixType: 'PREFIX' }

/**
 * `by` is a short way to group by a plain field. A chart that needs more, such as grouping dates
 * by month, passes axesX itself.
 */
function report(
  worksheetId: string,
  id: string,
  type: ReportType,
  name: string,
  { by = '', ...values }: Partial<ReportModel> & { by?: string },
): ReportModel {
  const applicationId = 'orders'
  const axesX = new ReportAxis({ componentId: by })
  // The values are spread last, so that a chart can replace the defaults: the monthly ones bring
  // their own axesX, and the movements their own applicationId.
  return new ReportModel({ applicationId, worksheetId, id, type, name, axesX, ...values })
}

/**
 * Adds up 'orders-total' unless told otherwise; the name is what the axis is called.
 */
const total = (axesName: string, calculationType: ReportAxis['calculationType'] = 'SUM') =>
  new ReportAxis({ axesName, calculationType, componentId: 'orders-total' })
/**
 * Carries a name but no field and no calculation, and is used where orders are counted instead of
 * summed.
 */
const count = (axesName: string) => new ReportAxis({ axesName })
/**
 * Shared by 'orders-open' and 'overview-open', so both leave out the same orders.
 */
const isOpen = compare('orders-status', 'NOT_EQUAL', 'paid')

/**
 * The order here is the order stored: 'orders-by-month' gets position 0 and 'orders-by-channel'
 * position 5.
 */
const orders = [
  report('orders', 'orders-by-month', 'BAR', 'Sales by month', {
    axesX: new ReportAxis({ componentId: 'orders-orderDate', dateFormatter: 'MONTH' }),
    axesY: [total('Sales')],
    displaySetUp: new ReportDisplaySetUp({
      ...money,
      dot: 0,
      numberLabelFlag: true,
      auxiliaryLines: [
        {
          enableFlag: true,
          name: 'Average',
          color: '#FA5759',
          showContents: ['NAME'],
          calculationType: 'AVG',
          componentValue: { type: 'CUSTOM', custom: '<orders-total>' },
        },
      ],
    }),
  }),
  report('orders', 'orders-open', 'NUMERICAL', 'Open amounts', {
    axesY: [total('Not paid yet'), count('Orders')],
    filters: [isOpen],
    displaySetUp: new ReportDisplaySetUp({ dot: 0 }),
  }),
  report('orders', 'orders-by-customer', 'HORIZONTAL_BAR', 'Sales by customer', {
    by: 'orders-customer',
    axesY: [total('Sales')],
    displaySetUp: new ReportDisplaySetUp({ ...money, dot: 0, thousandBitFlag: true, chartColorType: 'BLUE' }),
  }),
  report('orders', 'orders-by-person', 'PIE', 'Sales by person', {
    by: 'orders-seller',
    axesY: [total('Sales')],
    displaySetUp: new ReportDisplaySetUp({
      ...money,
      dot: 0,
      displayType: 'THIN_RING',
      chartColorType: 'CLASSIC',
      legendPositionFlag: true,
      numberLabelFlag: true,
      percentageFlag: true,
    }),
  }),
  report('orders', 'orders-by-status', 'LINE', 'Orders by month and status 订单状态', {
    axesX: new ReportAxis({ componentId: 'orders-orderDate', dateFormatter: 'MONTH' }),
    group: { componentId: 'orders-status' },
    axesY: [count('Orders')],
    displaySetUp: new ReportDisplaySetUp({ dot: 0, legendPositionFlag: true }),
  }),
  // Its field was deleted.
  report('orders', 'orders-by-channel', 'BAR', 'Orders by sales channel', {
    by: 'orders-channel',
    axesY: [count('Orders')],
  }),
]

/**
 * No axesY is given, so these keep whatever ReportModel sets by default. Their applicationId stays
 * 'orders', although they draw on the customers worksheet.
 */
const customers = [
  report('customers', 'customers-by-kind', 'HORIZONTAL_BAR', 'Customers by kind and manager', {
    by: 'customers-category',
    group: { componentId: 'customers-manager' },
    displaySetUp: new ReportDisplaySetUp({ dot: 0, displayType: 'STACKED', legendPositionFlag: true }),
  }),
  report('customers', 'customers-by-area', 'PIE', 'Customers by region', {
    by: 'customers-area',
    displaySetUp: new ReportDisplaySetUp({ dot: 0, legendPositionFlag: true, chartColorType: 'NATURE' }),
  }),
]

/**
 * The one chart outside 'orders': its applicationId replaces the default of the helper.
 */
const movements = [
  report('movements', 'movements-by-day', 'LINE', '每日出入库数量', {
    applicationId: 'stock',
    by: 'movements-day',
    group: { componentId: 'movements-direction' },
    axesY: [new ReportAxis({ calculationType: 'SUM', componentId: 'movements-quantity' })],
    displaySetUp: new ReportDisplaySetUp({ dot: 0, legendPositionFlag: true }),
  }),
]

/**
 * Used for the page row and for the charts on it; if the two differed, the charts would belong to
 * another page.
 */
const pageId = 'sales-overview'
/**
 * The const assertion keeps 'CUSTOM_PAGE' as a literal; as a plain string it could widen and no
 * longer fit a narrower type.
 */
const onPage = { customPageId: pageId, sourceType: 'CUSTOM_PAGE' } as const

/**
 * Stored as reports like the others, and also turned into blocks below. Both uses read the same
 * objects, so ids and names agree.
 */
const overview = [
  report('orders', 'overview-open', 'NUMERICAL', 'To be paid', {
    ...onPage,
    axesY: [total('Not paid yet')],
    filters: [isOpen],
    displaySetUp: new ReportDisplaySetUp({ ...money, dot: 2 }),
  }),
  report('orders', 'overview-status', 'PIE', 'Orders by status', {
    ...onPage,
    by: 'orders-status',
    displaySetUp: new ReportDisplaySetUp({ dot: 0, displayType: 'THICK_RING', legendPositionFlag: true }),
  }),
]

/**
 * The others come last, which lets 'wishes' replace the application with 'invoices'.
 */
const view = (id: string, others: Partial<CustomPageBlock>): CustomPageBlock => ({
  id,
  type: 'VIEW',
  applicationId: 'orders',
  ...others,
})
/**
 * Refers to the chart by id instead of copying it: 'overview-open' becomes 'block-overview-open'
 * with that reportId. The block needs the report to be stored as well.
 */
const graph = ({ id, name }: ReportModel): CustomPageBlock => ({
  id: `block-${id}`,
  type: 'SUMMARY_GRAPH',
  reportId: id,
  name,
})

/**
 * Kept in this order in the page. The last one has hideFlag set, as an example of a block that is
 * not shown.
 */
const blocks: CustomPageBlock[] = [
  {
    id: 'welcome',
    type: 'RICH_TEXT',
    title: 'Good morning 早上好',
    extra: { value: '<p>What is <b>open</b>, and who has ordered. Ask <i>Grace</i> about old invoices.</p>' },
  },
  ...overview.map(graph),
  view('best-customers', { worksheetId: 'customers', viewId: 'customers-view-3' }),
  view('my-customers', { worksheetId: 'customers', viewId: 'customers-view-2' }),
  view('wishes', { applicationId: 'invoices', worksheetId: 'purchases', viewId: 'purchases-view-1' }),
  view('old-list', { worksheetId: 'returns', viewId: 'returns-view-1' }),
  { id: 'draft', type: 'RICH_TEXT', hideFlag: true, extra: { value: 'Not ready yet' } },
]

/** Charts over the demo's records, and a page that shows some of them. */
export function seedReports({ db }: Platform): void {
  // The page belongs to 'invoices', while its charts carry 'orders' as their application. The
  // blocks are stored as one JSON text, not as rows.
  db.insert('customPages', {
    id: pageId,
    applicationId: 'invoices',
    sectionId: 'invoices-main',
    position: 9,
    name: 'Sales at a glance',
    icon: 'iconfont if-bingzhuangtu',
    components: JSON.stringify(blocks),
  })
  for (const reports of [orders, customers, movements, overview]) {
    // Positions start again at 0 for each list, so they order charts within a list and not across
    // all of them.
    reports.forEach((each, position) => addReport(db, each, position))
  }
}
