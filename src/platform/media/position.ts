export interface Position {
  longitude: number
  latitude: number
}

/** Where the phone is. It rejects when the user or the phone refuses. */
export function currentPosition(): Promise<Position> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve({ longitude: coords.longitude, latitude: coords.latitude }),
      reject,
      { enableHighAccuracy: true, timeout: 15_000 },
    )
  })
}
