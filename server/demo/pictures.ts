/**
 * Draws the demo's pictures as SVG text: portraits for people and emblems for organizations, both
 * wrapped by the same helper. Nothing is random, so equal arguments give equal pictures. Shapes
 * are painted in the order they are written, and later ones cover earlier ones.
 */
const grounds = ['#FFD9A8', '#BFE3FF', '#C9F0D6', '#E3D4FF', '#FFCFCB', '#FFF0B3']
const clothes = ['#377BFF', '#FA5759', '#04B378', '#7378FF', '#FFA238', '#0F72BF']
const hair = ['#3B2A20', '#1F1B24', '#6B4226', '#2A2F45']

/** A small portrait; each number gives another one. */
export function portrait(number: number, hasLongHair = false): string {
  // The step makes the colours change out of line with each other. Number 7 takes ground 7 % 6 =
  // 1, clothes 35 % 6 = 5 and hair 21 % 4 = 1. The combination repeats after 12 numbers. Expects a
  // whole number from 0 up.
  const pick = (colours: string[], step: number) => colours[(number * step) % colours.length]
  // Placed before the body and the head, so that it shows behind them.
  const longHair = `<rect x="114" y="90" width="172" height="206" rx="80" fill="${pick(hair, 3)}"/>`
  return svg(`<rect width="400" height="400" fill="${pick(grounds, 1)}"/>
  ${hasLongHair ? longHair : ''}
  <path d="M70 400c0-84 56-128 130-128s130 44 130 128z" fill="${pick(clothes, 5)}"/>
  <rect x="172" y="216" width="56" height="80" rx="28" fill="#E0A67E"/>
  <circle cx="200" cy="166" r="72" fill="#F1BF98"/>
  <path d="M122 172c-8-66 30-104 78-104s86 38 78 104c-14-34-34-48-78-48s-64 14-78 48z" fill="${pick(hair, 3)}"/>
  <circle cx="174" cy="172" r="7" fill="#2A2F45"/><circle cx="226" cy="172" r="7" fill="#2A2F45"/>
  <path d="M176 202q24 20 48 0" fill="none" stroke="#2A2F45" stroke-width="7" stroke-linecap="round"/>`)
}

/** A ship's wheel in the organization's colour. */
export function emblem(colour: string): string {
  return svg(`<rect width="400" height="400" fill="${colour}"/>
  <circle cx="200" cy="200" r="96" fill="none" stroke="#fff" stroke-width="28"/>
  <path d="M200 60v280M60 200h280M101 101l198 198M299 101L101 299" stroke="#fff" stroke-width="18" stroke-linecap="round"/>
  <circle cx="200" cy="200" r="34" fill="${colour}" stroke="#fff" stroke-width="18"/>`)
}

function svg(content: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 400 400">\n  ${content}\n</svg>\n`
}
