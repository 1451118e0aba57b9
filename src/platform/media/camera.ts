/** The camera at the back. It rejects when the user or the phone refuses. */
export async function openCamera(): Promise<MediaStream> {
  // Without an encrypted connection the browser has none to give.
  if (!navigator.mediaDevices) throw new DOMException('No camera', 'NotFoundError')
  return navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  })
}

export function closeCamera(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}

let canvas: HTMLCanvasElement | undefined

/** A picture, or what a camera shows, as pixels. A large one is made smaller, so that its longer side has at most `most`. */
export function takePixels(source: HTMLVideoElement | ImageBitmap, most: number): ImageData | undefined {
  const [width, height] =
    source instanceof ImageBitmap ? [source.width, source.height] : [source.videoWidth, source.videoHeight]
  if (!width || !height) return undefined
  const scale = Math.min(1, most / Math.max(width, height))
  canvas ??= document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  // Codes stand on paper, also where a picture is transparent.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(source, 0, 0, canvas.width, canvas.height)
  return context.getImageData(0, 0, canvas.width, canvas.height)
}
