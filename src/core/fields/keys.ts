/** A new random key, in the form of a UUID. */
export function generateKey(): string {
  return '10000000-1000-4000-8000-100000000000'.replace(/[018]/g, (digit) => {
    const random = Math.floor(Math.random() * 16)
    return (digit === '8' ? 8 + (random % 4) : random).toString(16)
  })
}
