/*
 * Answers map requests from a text file of places: the nearest address to a position, the places
 * around it, and a search by words. The file is read once, when the routes are made, and each
 * request filters that list. Both searches share one form of answer, while the address lookup
 * takes only the first of the sorted places.
 */
import { readFileSync } from 'node:fs'
import { sortBy } from 'es-toolkit'
import { Hono } from 'hono'
import { foldText } from '../../src/core/words.ts'

interface Place {
  name: string
  address: string
  township: string
  longitude: number
  latitude: number
}

const readPlaces = (): Place[] =>
  readFileSync(new URL('places.txt', import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map((line) => {
      // Without coordinates a place gets NaN for them. It can still be found by its words, but
      // never by its position.
      const [name = '', address = '', township = '', longitude, latitude] = line.split('|')
      return { name, address, township, longitude: Number(longitude), latitude: Number(latitude) }
    })

/** Metres. Beyond it, the map knows nothing. */
const reach = 50_000
const metresPerDegree = 111_320

/** Good enough within a city. */
function distance(one: Pick<Place, 'longitude' | 'latitude'>, other: Place) {
  // Degrees of longitude shrink away from the equator. At latitude 60 the cosine is 0.5, so one
  // degree east counts as 55,660 metres instead of 111,320.
  const eastward = (one.longitude - other.longitude) * Math.cos((other.latitude * Math.PI) / 180)
  return Math.round(metresPerDegree * Math.hypot(eastward, one.latitude - other.latitude))
}

/** Stands in for the map service, and answers in its words. */
export function placeRoutes() {
  const routes = new Hono()
  const places = readPlaces()

  function findAround(location = '') {
    // Longitude comes first. A missing or unreadable number makes each distance NaN, which fails
    // the comparison with the reach, so nothing is found.
    const [longitude = NaN, latitude = NaN] = location.split(',').map(Number)
    const found = places.map((place) => ({ ...place, distance: distance({ longitude, latitude }, place) }))
    return sortBy(
      found.filter((place) => place.distance <= reach),
      ['distance'],
    )
  }

  /** What it doesn't know is an empty list. */
  routes.get('/v3/geocode/regeo', (c) => {
    const [nearest] = findAround(c.req.query('location'))
    return c.json({
      status: '1',
      info: 'OK',
      regeocode: {
        formatted_address: nearest?.address ?? [],
        addressComponent: { township: nearest?.township ?? [] },
      },
    })
  })

  routes.get('/v3/place/around', (c) => c.json(describe(findAround(c.req.query('location')))))

  routes.get('/v3/place/text', (c) => {
    const wanted = foldText(c.req.query('keywords') ?? '')
    const isNamed = ({ name, address }: Place) => foldText(`${name} ${address}`).includes(wanted)
    return c.json(describe(places.filter(isNamed)))
  })

  return routes
}

/**
 * The count covers all that was found, though at most 25 places are listed.
 */
const describe = (found: Place[]) => ({
  status: '1',
  info: 'OK',
  count: String(found.length),
  pois: found.slice(0, 25).map(({ name, address, longitude, latitude }) => ({
    id: `${longitude},${latitude}`,
    name,
    address,
    location: `${longitude},${latitude}`,
  })),
})
