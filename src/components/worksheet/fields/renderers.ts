import type { Component as VueComponent } from 'vue'
import type { ComponentType } from '@/core/fields'
import BarcodeMark from './barcode/Mark.vue'
import BarcodeRenderer from './barcode/Renderer.vue'
import FileRenderer from './file/Renderer.vue'
import FormulaRenderer from './formula/Renderer.vue'
import ImageRenderer from './image/Renderer.vue'
import Thumbnails from './image/Thumbnails.vue'
import MemberRenderer from './member/Renderer.vue'
import RateRenderer from './rate/Renderer.vue'
import type { RendererModel } from './renderer'
import SelectRenderer from './select/Renderer.vue'
import SignatureRenderer from './signature/Renderer.vue'
import SummaryRenderer from './summary/Renderer.vue'

type Renderers = Partial<Record<ComponentType, VueComponent>>

/** What draws a value. Types that aren't listed are shown as a line of text. */
export const renderers: Record<RendererModel, Renderers> = {
  cellEditor: {
    SINGLE_SELECT: SelectRenderer,
    MULTIPLE_SELECT: SelectRenderer,
    IMAGE: Thumbnails,
    SIGNATURE: Thumbnails,
    DATA_BARCODE: BarcodeMark,
  },
  cellRender: {
    SINGLE_SELECT: SelectRenderer,
    MULTIPLE_SELECT: SelectRenderer,
    RATE: RateRenderer,
    MEMBER: MemberRenderer,
    DEPARTMENT: MemberRenderer,
    IMAGE: ImageRenderer,
    SIGNATURE: SignatureRenderer,
    FILE: FileRenderer,
    FORMULA: FormulaRenderer,
    SUMMARY: SummaryRenderer,
    DATA_BARCODE: BarcodeRenderer,
  },
}

/** On a record's page these have a form of their own for an empty value. */
export const drawnWhenEmpty: ReadonlySet<ComponentType> = new Set(['RATE', 'SUBFORM', 'DATA_BARCODE'])
