/*
 * Adds buttons and a print template to the inquiries worksheet. An action describes the button,
 * and its effect holds the field values that go with it; seedTools stores the two side by side.
 * Together the effects lead an inquiry from 'new' to 'quoted' to 'won', and 'reopen' sets it back
 * to 'new'. The template is a text file stored as an attachment, with a row that points to it.
 */
import type { WorksheetAction } from '../../src/core/actions/index.ts'
import type { FieldValues } from '../../src/core/fields/types.ts'
import { addAction } from '../actions/actions.ts'
import type { Platform } from '../platform.ts'
import { compare } from './applications/worksheet.ts'

/**
 * Completes a short name to a component id: 'price' becomes 'inquiries-price'. Fields of the
 * customers worksheet are written out in full instead.
 */
const field = (name: string) => `inquiries-${name}`

/**
 * Adds the component type to the plain comparison. It ties a button to a stage: 'won' appears in
 * the list with the filter for 'quoted'.
 */
const isStatus = (status: string) => ({
  ...compare(field('status'), 'EQUAL', status),
  componentType: 'SINGLE_SELECT' as const,
})

/**
 * Leaves out showType, which is worked out when the actions are stored and so cannot contradict
 * the filters.
 */
type DemoAction = Omit<WorksheetAction, 'showType'> & { effect?: FieldValues }

/** What the office does with a request for a quote: one button of each kind. */
const actions: DemoAction[] = [
  {
    id: 'send-quote',
    name: 'Send quote',
    icon: 'iconfont if-fasong',
    color: '#268BFB',
    clickType: 'INPUT',
    showFilters: [isStatus('new')],
    writeComponents: [
      { componentId: field('price'), type: 'REQUIRED' },
      { componentId: field('day'), type: 'REWRITE' },
      { componentId: field('name'), type: 'READABLE' },
    ],
    effect: { [field('status')]: ['quoted'] },
  },
  {
    id: 'won',
    name: '成交 Won',
    icon: 'iconfont if-duigou',
    color: '#04B378',
    clickType: 'CONFIRM',
    showFilters: [isStatus('quoted')],
    effect: { [field('status')]: ['won'] },
  },
  {
    id: 'add-customer',
    name: 'Add as customer',
    icon: 'iconfont if-user',
    color: '#7378FF',
    clickType: 'INPUT',
    writeRelationComponentId: field('customer'),
    writeComponents: [
      { componentId: 'customers-name', type: 'REQUIRED' },
      {
        componentId: 'customers-category',
        type: 'REWRITE',
        value: { type: 'STATIC', value: [{ text: 'retail' }] },
      },
    ],
  },
  {
    id: 'rate-customer',
    name: 'Rate customer',
    icon: 'iconfont if-bianji',
    color: '#FAB302',
    clickType: 'INPUT',
    relationComponentId: field('customer'),
    writeComponents: [{ componentId: 'customers-rating', type: 'REQUIRED' }],
  },
  {
    id: 'reopen',
    name: 'Start over',
    icon: 'iconfont if-shijian',
    color: '#FA6F32',
    effect: { [field('status')]: ['new'] },
  },
  {
    id: 'to-workshop',
    name: '转交包装车间处理',
    icon: 'iconfont if-fenxiang',
    color: '#0F72BF',
    processDefine: { status: 'DRAFT' },
  },
]

/**
 * Serves both as the lines of the template and as its list of components, so the two cannot drift
 * apart.
 */
const slip = ['name', 'phone', 'route', 'day', 'parcels'].map(field)

/** Buttons on records, and a template for printing them. */
export function seedTools({ db }: Platform): void {
  // The effect is separated from the settings and is an empty object for actions that bring none,
  // such as 'rate-customer'. The place in the list becomes the position of the button.
  actions.forEach(({ effect = {}, ...action }, position) => {
    // 'send-quote' and 'won' have filters and become CONDITION; the other four become ALWAYS.
    const showType = action.showFilters ? 'CONDITION' : 'ALWAYS'
    addAction(db, 'inquiries', position, { settings: { ...action, showType }, effect })
  })
  // The content is stored as bytes, one component id per line, beginning with 'inquiries-name'.
  // The attachment is inserted before the template that refers to it.
  db.insert('attachments', {
    id: 'template-slip',
    functionName: 'PRINT_TEMPLATE',
    name: 'slip.txt',
    type: 'text/plain',
    content: new TextEncoder().encode(slip.join('\n')),
  })
  db.insert('printTemplates', {
    id: 'slip',
    worksheetId: 'inquiries',
    name: 'Collection slip 提货单',
    attachmentId: 'template-slip',
    componentIds: JSON.stringify(slip),
  })
}
