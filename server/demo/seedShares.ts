/*
 * Seeds what can be opened by link: public forms on the inquiries worksheet, and shares of two
 * views and one record. The forms are described by their share id, and seedShares splits each
 * description into columns and a JSON text of settings. Shares start from one common object and
 * override what differs.
 */
import type { PublicFormSettings } from '../../src/api/types/shares.ts'
import type { Platform } from '../platform.ts'
import { addShare } from '../shares/store.ts'

/**
 * Adds the worksheet's prefix, so 'day' becomes 'inquiries-day'. The order of the names is kept.
 */
const fields = (...names: string[]) => names.map((name) => ({ componentId: `inquiries-${name}` }))

const receipt = 'We answer within two working days. 我们会在两个工作日内回复您。'

/** What Harbour Trading asks of people outside. */
const forms: Record<string, PublicFormSettings & { enable?: boolean }> = {
  a0d7f3e9c1b5280d6e4f1c9a7b3e5d20: {
    title: 'Ask for a quote 索取报价',
    desc: '<p>Tell us <b>what</b> goes <b>where</b>. We do the rest.</p><p>告诉我们寄什么、寄到哪里。</p>',
    color: '#0F72BF',
    coverFlag: true,
    receipt,
    publicComponents: fields(
      'name',
      'mail',
      'phone',
      'route',
      'day',
      'pictures',
      'parcels',
      'weight',
      'remarks',
    ),
    sourceComponentId: 'inquiries-source',
    browserComponentId: 'inquiries-browser',
  },
  'once-for-all': {
    title: 'Moving house? Tell us once',
    color: '#04B378',
    submitType: 'ONLY_ONCE',
    receipt,
    publicComponents: fields('name', 'route'),
  },
  'once-a-day': {
    title: '每日提货登记',
    color: '#7378FF',
    submitType: 'ONCE_A_DAY',
    publicComponents: fields('name', 'day'),
  },
  'no-programs': {
    title: 'A short question',
    color: '#FFA238',
    verificationFlag: true,
    publicComponents: fields('name', 'remarks'),
  },
  closed: { title: 'Christmas parcels', enable: false, publicComponents: fields('name', 'route') },
}

/** Links into the demo, for people without an account. */
export function seedShares({ db }: Platform): void {
  // `enable` is taken out because it has a column of its own and should not end up in the
  // settings. It defaults to true, and 'closed' is the one form that turns it off.
  for (const [shareId, { enable = true, ...settings }] of Object.entries(forms)) {
    // The spread follows the default, so 'once-a-day' keeps ONCE_A_DAY while a form without a
    // submitType is stored as UNLIMITED.
    db.insert('publicForms', {
      id: `form-${shareId}`,
      shareId,
      worksheetId: 'inquiries',
      releasedBy: 'grace',
      enable,
      settings: JSON.stringify({ submitType: 'UNLIMITED', ...settings }),
    })
  }
  // Common to the three shares. A view has no record, hence the empty recordId.
  const view = { type: 'VIEW', recordId: '', sharedBy: 'grace', enableFlag: true } as const
  addShare(db, { ...view, id: 'open-products', worksheetId: 'products', viewId: 'products-view-1' })
  // The same kind of share as the one above, but with a password.
  addShare(db, {
    ...view,
    id: 'locked-customers',
    worksheetId: 'customers',
    viewId: 'customers-view-3',
    password: 'Pier7',
  })
  // Type and recordId have to stand after the spread, or the values for a view would win.
  addShare(db, {
    ...view,
    id: 'shared-request',
    type: 'RECORD',
    worksheetId: 'inquiries',
    viewId: 'inquiries-view-1',
    recordId: 'inquiries-1',
  })
}
