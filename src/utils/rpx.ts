/** Larger than any text or control. */
const largestControl = 200

/**
 * A CSS length in responsive pixels, of which 750 span a phone. Texts and controls stay legible in a narrow window; what
 * is larger shrinks with it. Style sheets write "28rpx".
 */
export function rpx(size: number): string {
  return `calc(${size} * var(${Math.abs(size) > largestControl ? '--rpx-large' : '--rpx'}))`
}
