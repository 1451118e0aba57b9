/** An address that a frame may load. Stored text could otherwise run as a program of this app. */
export function webAddress(address: string | undefined): string | undefined {
  return address && /^(https?:\/\/|\/)/i.test(address) ? address : undefined
}
