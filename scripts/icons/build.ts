/**
 * Makes the icon font and its style sheet out of Phosphor Icons. After a change of the glyph table, run
 *   npx tsx scripts/icons/build.ts
 */
import { createRequire } from 'node:module'
import { writeFileSync } from 'node:fs'
import svgPath from 'svgpath'
import svg2ttf from 'svg2ttf'
import { compress } from 'wawoff2'
import { glyphs } from './glyphs.ts'

const phosphor: { icons: Record<string, { body: string }> } = createRequire(import.meta.url)(
  '@iconify-json/ph/icons.json',
)
const iconSize = 256
const unitsPerEm = 512
/**
 * 512 / 8 leaves 64 units below the baseline and 448 above it; together they fill the em.
 */
const descent = unitsPerEm / 8
const ascent = unitsPerEm - descent

/** The icon's outline, turned upright for a font: y grows upwards from the baseline. */
function outline(icon: string) {
  const body = phosphor.icons[icon]?.body
  // Nothing has been written yet at this point, so a wrong name in the glyph table leaves the
  // former font and style sheet as they were.
  if (!body) throw new Error(`Phosphor has no icon "${icon}".`)
  // An icon may consist of several paths, while a glyph has one outline. The space before the d
  // keeps out attributes that merely end in it, such as id.
  const path = [...body.matchAll(/ d="([^"]+)"/g)].map((match) => match[1]).join('')
  const scale = unitsPerEm / iconSize
  // The flip comes before the shift: the icon's top at y = 0 lands on 448, the ascent, and its
  // bottom at 256 on 256 * -2 + 448 = -64, the descent.
  return svgPath(path).scale(scale, -scale).translate(0, ascent).toString()
}

const drawnGlyphs = Object.entries(glyphs).map(
  ([name, [codePoint, icon]]) =>
    `<glyph glyph-name="${name}" unicode="&#x${codePoint};" d="${outline(icon)}"/>`,
)
const svgFont = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="iconfont" horiz-adv-x="${unitsPerEm}">
  <font-face font-family="iconfont" units-per-em="${unitsPerEm}" ascent="${ascent}" descent="${-descent}"/>
  <missing-glyph/>${drawnGlyphs.join('')}</font></defs></svg>`
/**
 * The fixed time stamp keeps the font's bytes the same as long as the glyphs are.
 */
const font = svg2ttf(svgFont, {
  copyright: 'Copyright (c) 2023 Phosphor Icons, MIT License',
  description: '',
  url: '',
  ts: 0,
})

/**
 * Font and style sheet must agree on the code point, in hexadecimal digits: e600 becomes &#xe600;
 * there and \e600 here.
 */
const styleClasses = Object.entries(glyphs).map(
  ([name, [codePoint]]) => `.${name}::before {\n  content: '\\${codePoint}';\n}\n`,
)
const styleSheet = `/* Made by scripts/icons/build.ts. */

@font-face {
  font-family: iconfont;
  src: url('./iconfont.woff2') format('woff2');
  font-display: block;
}

.iconfont {
  font-family: iconfont;
  font-size: 16px;
  font-style: normal;
  font-weight: normal;
  -webkit-font-smoothing: antialiased;
}

${styleClasses.join('\n')}`

const target = new URL('../../src/components/basic/icons/', import.meta.url)
writeFileSync(new URL('iconfont.woff2', target), await compress(font.buffer))
writeFileSync(new URL('iconfont.css', target), styleSheet)
