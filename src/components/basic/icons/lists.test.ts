/*
 * Guards the icon tables against the font's style sheet: lookups by name, the length of each list,
 * and a glyph for each entry.
 */
import { readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import {
  appIconList,
  componentsIconList,
  customActionIconList,
  findIcon,
  pageIconList,
  worksheetIconList,
} from './lists'

describe('icon lists', () => {
  test.each([
    ['iconfont if-box', 0xe60d],
    ['  iconfont if-box ', 0xe60d],
    ['iconfont if-plus', 0xe689],
    ['iconfont if-tianjia', 0xe660],
    ['iconfont if-home', 0xe70b],
    ['if-box', undefined],
    ['iconfont if-gengduo', undefined],
    ['fal fa-font', undefined],
  ])('finds %j', (name, codePoint) => {
    expect(findIcon(name)?.unicode.codePointAt(0)).toBe(codePoint)
  })

  test('are complete', () => {
    const lists = [appIconList, worksheetIconList, pageIconList, componentsIconList, customActionIconList]
    // Adding or removing an icon means changing its list's count here, in the same order as above.
    expect(lists.map((list) => list.length)).toEqual([10, 128, 30, 26, 21])
  })

  test('the font draws every icon, by its class and by its character', () => {
    const styleSheet = readFileSync(new URL('./iconfont.css', import.meta.url), 'utf8')
    const icons = [
      appIconList,
      worksheetIconList,
      pageIconList,
      componentsIconList,
      customActionIconList,
    ].flat()
    // An icon is missing if either its class rule or its character isn't there. The code point is
    // compared in lower-case hex within single quotes, as in '\e60d'.
    const missing = icons.filter(
      ({ name, unicode }) =>
        !styleSheet.includes(`.${name.replace('iconfont ', '')}::before`) ||
        !styleSheet.includes(`'\\${unicode.codePointAt(0)!.toString(16)}'`),
    )
    expect(missing).toEqual([])
  })
})
