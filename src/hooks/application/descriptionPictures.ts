import { getRuntimeConfig } from '@/config/siteConfiguration'

const picture = /<img\b[^>]*?\ssrc=(["'])(.*?)\1[^>]*>/gis
const completeAddress = /^([a-z][a-z\d+.-]*:|\/\/)/i

/** Each picture of a description on a line of its own. Those that the server keeps are asked for there. */
export function placePictures(description: string): string {
  return description.replace(picture, (_, quote: string, source: string) => {
    const address = completeAddress.test(source)
      ? source
      : `${getRuntimeConfig('endpoint.default')}/${source.replace(/^\/+/, '')}`
    return `<img src=${quote}${address}${quote} style="display:block;margin-top:10px;">`
  })
}
