import type { Plugin } from 'postcss'
import { rpx } from '../src/utils/rpx.ts'

const length = /(-?\d*\.?\d+)rpx\b/g

/** Understands responsive pixels in style sheets. The app's frame says how long they are. */
export function responsivePixels(): Plugin {
  return {
    postcssPlugin: 'responsive-pixels',
    Declaration(declaration) {
      if (!declaration.value.includes('rpx')) return
      declaration.value = declaration.value.replace(length, (_, size) => rpx(Number(size)))
    },
  }
}
