import type { Attachment, ComponentModel } from '@/core/fields'
import { openPage, pageAddress } from '@/platform'

/** The field of a record in which a file stands. A record that isn't saved yet has no id. */
export interface FilePlace {
  worksheetId: string
  recordId: string
  field: ComponentModel
}

/** Opens the page that downloads a file. When the place is known, the record's log tells of it. */
export function openDownload(file: Attachment, place?: FilePlace) {
  openPage(
    pageAddress('/pages/worksheets/download-file/index', {
      file: JSON.stringify(file),
      ...(place && {
        worksheetId: place.worksheetId,
        recordId: place.recordId,
        componentId: place.field.id,
        componentType: place.field.type,
        componentName: place.field.name,
      }),
    }),
  )
}

const films = /mp4|avi|mov|wmv|mkv|flv|f4v|swf|rmvb|mpg/i

/** Films have a page of their own. False for any other file. */
export function openFilm({ extension = '', url }: Attachment): boolean {
  const isFilm = films.test(extension)
  if (isFilm) openPage(pageAddress('/pages/worksheets/video-preview', { videoSrc: url.original }))
  return isFilm
}
