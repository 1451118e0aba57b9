import { h, type AsyncComponentLoader, type Component } from 'vue'
import type { ComponentType } from '@/core/fields'
import { latePart } from '@/utils/latePart'

/** As high as one line. It keeps the page from jumping when the editor arrives. */
const loadingComponent = () => h('div', { style: { height: '29px' } })

const lazy = (load: AsyncComponentLoader) => latePart(load, loadingComponent)

const TextEditor = lazy(() => import('./text/Editor.vue'))
const SelectEditor = lazy(() => import('./select/Editor.vue'))
const DateEditor = lazy(() => import('./date/Editor.vue'))
const PeopleEditor = lazy(() => import('./member/Editor.vue'))

/** What edits a value. Types that aren't listed, such as calculated ones, are shown as they are. */
export const fieldEditors: Partial<Record<ComponentType, Component>> = {
  TEXT: TextEditor,
  CERTIFICATE: TextEditor,
  DIGIT: lazy(() => import('./digit/Editor.vue')),
  SINGLE_SELECT: SelectEditor,
  MULTIPLE_SELECT: SelectEditor,
  DATE: DateEditor,
  DATETIME: DateEditor,
  RATE: lazy(() => import('./rate/Editor.vue')),
  MAIL: lazy(() => import('./mail/Editor.vue')),
  TELEPHONE: lazy(() => import('./telephone/Editor.vue')),
  IMAGE: lazy(() => import('./image/Editor.vue')),
  FILE: lazy(() => import('./file/Editor.vue')),
  SIGNATURE: lazy(() => import('./signature/Editor.vue')),
  SERIAL_NUMBER: lazy(() => import('./serialNumber/Editor.vue')),
  DIVIDER: lazy(() => import('./divider/Editor.vue')),
  MEMBER: PeopleEditor,
  DEPARTMENT: PeopleEditor,
  REFERENCE_RECORD: lazy(() => import('./referenceRecord/Editor.vue')),
  AREA: lazy(() => import('./area/Editor.vue')),
  LOCATION: lazy(() => import('./location/Editor.vue')),
  RICH_TEXT: lazy(() => import('./richText/Editor.vue')),
  SUBFORM: lazy(() => import('./subForm/Editor.vue')),
}
