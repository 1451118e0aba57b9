import type { Component } from 'vue'
import type { ComponentType } from '@/core/fields'
import { latePart } from '@/utils/latePart'
import AreaEditor from './area/Editor.vue'
import DateEditor from './date/Editor.vue'
import DigitEditor from './digit/Editor.vue'
import DividerEditor from './divider/Editor.vue'
import FileEditor from './file/Editor.vue'
import ImageEditor from './image/Editor.vue'
import LocationEditor from './location/Editor.vue'
import MailEditor from './mail/Editor.vue'
import PeopleEditor from './member/Editor.vue'
import RateEditor from './rate/Editor.vue'
import ReferenceRecordEditor from './referenceRecord/Editor.vue'
import RichTextEditor from './richText/Editor.vue'
import SelectEditor from './select/Editor.vue'
import SerialNumberEditor from './serialNumber/Editor.vue'
import SignatureEditor from './signature/Editor.vue'
import TelephoneEditor from './telephone/Editor.vue'
import TextEditor from './text/Editor.vue'

/** What edits a value. Types that aren't listed, such as calculated ones, are shown as they are. */
export const fieldEditors: Partial<Record<ComponentType, Component>> = {
  TEXT: TextEditor,
  CERTIFICATE: TextEditor,
  DIGIT: DigitEditor,
  SINGLE_SELECT: SelectEditor,
  MULTIPLE_SELECT: SelectEditor,
  DATE: DateEditor,
  DATETIME: DateEditor,
  RATE: RateEditor,
  MAIL: MailEditor,
  TELEPHONE: TelephoneEditor,
  IMAGE: ImageEditor,
  FILE: FileEditor,
  SIGNATURE: SignatureEditor,
  SERIAL_NUMBER: SerialNumberEditor,
  DIVIDER: DividerEditor,
  MEMBER: PeopleEditor,
  DEPARTMENT: PeopleEditor,
  REFERENCE_RECORD: ReferenceRecordEditor,
  AREA: AreaEditor,
  LOCATION: LocationEditor,
  RICH_TEXT: RichTextEditor,
  // Its rows are forms themselves, so it can't be there before them.
  SUBFORM: latePart(() => import('./subForm/Editor.vue')),
}
