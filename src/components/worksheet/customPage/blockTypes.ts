import type { Component } from 'vue'
import ChartBlock from './ChartBlock.vue'
import RichTextBlock from './RichTextBlock.vue'
import ViewBlock from './ViewBlock.vue'

/** What draws a block of a custom page, by its type. Each is given the `block`; other types show nothing. */
export const blockTypes: Record<string, Component> = {
  SUMMARY_GRAPH: ChartBlock,
  VIEW: ViewBlock,
  RICH_TEXT: RichTextBlock,
}
