import type { Plugin } from 'postcss'

const length = /(-?\d*\.?\d+)rpx\b/g

/** Writes responsive pixels (750 to the width of the app) as shares of the app frame's width. */
export function responsivePixels(): Plugin {
  return {
    postcssPlugin: 'responsive-pixels',
    Declaration(declaration) {
      if (!declaration.value.includes('rpx')) return
      declaration.value = declaration.value.replace(length, (_, size) => `${round(Number(size) / 7.5)}cqw`)
    },
  }
}

function round(value: number) {
  return Number(value.toFixed(4))
}
