import { clientConfig } from '@/config/clientConfig'
import { getRuntimeConfig } from '@/config/siteConfiguration'
import type { LocationValue } from '@/core/fields'
import { sendRequest, type Position } from '@/platform'

/** The map service writes an empty list for what it doesn't know. */
type Known<T> = T | []

interface MapAnswer {
  status?: string
  regeocode?: {
    formatted_address?: Known<string>
    addressComponent?: { township?: string | string[] }
  }
  pois?: { name: string; address?: Known<string>; location: string }[]
}

/** It is told nothing about the user, and has its own words for everything. Undefined when it doesn't answer. */
async function ask(path: string, query: object): Promise<MapAnswer | undefined> {
  const base = clientConfig.VITE_MAP_URL || getRuntimeConfig('endpoint.default')
  const key = clientConfig.VITE_MAP_KEY
  const { statusCode, data } = await sendRequest({
    url: base + path,
    data: { output: 'JSON', ...query, key },
    timeout: 15_000,
  })
  const answer = data as MapAnswer | null | undefined
  return statusCode === 200 && answer?.status === '1' ? answer : undefined
}

const toLocation = ({ longitude, latitude }: Position) => `${longitude},${latitude}`

/** The place at a position of the map. */
export async function describePosition(position: Position): Promise<LocationValue | undefined> {
  const answer = await ask('/v3/geocode/regeo', { location: toLocation(position) })
  const { formatted_address: address, addressComponent } = answer?.regeocode ?? {}
  if (typeof address !== 'string' || !address) return undefined
  const title = [addressComponent?.township ?? []].flat().join('-')
  return { title: title || null, address, x: position.longitude, y: position.latitude }
}

/** Places by name, or those around a position. Undefined when the map service doesn't answer. */
export async function findPlaces(keywords: string, around?: Position): Promise<LocationValue[] | undefined> {
  const answer =
    keywords || !around
      ? await ask('/v3/place/text', { keywords })
      : await ask('/v3/place/around', { location: toLocation(around) })
  return answer?.pois?.map(({ name, address, location }) => {
    const [x = 0, y = 0] = location.split(',').map(Number)
    return { title: name, address: typeof address === 'string' ? address : '', x, y }
  })
}
