export interface PictureRequest {
  /** The camera gives the picture as taken, the album lets the user choose. */
  from: 'camera' | 'album'
  multiple?: boolean
}

/** Lets the user take or choose pictures. Nothing chosen gives an empty list. */
export function choosePictures({ from, multiple = false }: PictureRequest): Promise<File[]> {
  return chooseFiles({ accept: 'image/*', multiple, capture: from === 'camera' })
}

export interface FileRequest {
  accept?: string
  multiple?: boolean
  capture?: boolean
}

export function chooseFiles({
  accept = '',
  multiple = false,
  capture = false,
}: FileRequest): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = accept
    input.multiple = multiple
    if (capture) input.setAttribute('capture', 'environment')
    input.onchange = input.oncancel = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    // An iPhone tells only an element of the page what was chosen.
    input.hidden = true
    document.body.append(input)
    input.click()
  })
}
