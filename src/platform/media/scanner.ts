/** Reads codes with the camera. The first page that scans registers the reader; until then nothing offers scanning. */
export type CodeScanner = () => Promise<string>

let scanner: CodeScanner | undefined

export function provideScanner(scan: CodeScanner) {
  scanner = scan
}

export function canScan() {
  return scanner !== undefined
}

/** The text of the scanned code. Closing the scanner rejects. */
export function scanCode(): Promise<string> {
  return scanner ? scanner() : Promise.reject(new Error('No scanner'))
}
