/*
 * Sorts files by their extension and derives from that what the user sees of them: an icon or the
 * picture itself, the kind of viewer, and a size text. One table of extensions is turned round
 * into a map, and both the picture and the viewer are chosen through the type found there. An
 * extension that isn't listed, or is missing, counts as "unknown", which has an icon but no
 * viewer.
 */
import type { Attachment } from '@/core/fields'

const extensionsByType = {
  picture: ['png', 'gif', 'jpeg', 'jpg', 'svg', 'bmp'],
  doc: ['doc', 'docx'],
  xls: ['xls', 'xlsx'],
  ppt: ['ppt', 'pptx'],
  pdf: ['pdf'],
  txt: ['txt'],
  zip: ['zip', 'tar', 'ara', 'jar'],
  mp4: ['mp4', 'avi', 'mov', 'wmv', 'mkv', 'flv', 'f4v', 'swf', 'rmvb', 'mpg', 'mpeg'],
  mp3: [
    ...['wav', 'flac', 'ape', 'alac', 'wavpack', 'mp3', 'aac', 'ogg vorbis'],
    ...['opus', 'au', 'mmf', 'aif'],
  ],
}

type FileType = keyof typeof extensionsByType | 'unknown'

/**
 * Were an extension listed under two types, the later one would win.
 */
const typeByExtension = new Map(
  Object.entries(extensionsByType).flatMap(([type, extensions]) =>
    extensions.map((extension) => [extension, type as FileType]),
  ),
)

function fileTypeOf({ extension = '' }: Pick<Attachment, 'extension'>): FileType {
  return typeByExtension.get(extension) ?? 'unknown'
}

/** The picture that stands for a file: a picture stands for itself. */
export function filePicture(file: Attachment): string {
  const type = fileTypeOf(file)
  return type === 'picture' ? file.url.original : typePicture(type)
}

export function typePicture(type: Exclude<FileType, 'picture'>): string {
  // The type is also the icon's file name, so a new type needs an SVG of that name.
  return `${import.meta.env.BASE_URL}static/icon/filetype/${type}.svg`
}

/** What a file is opened with; none for a file that can't be shown here. */
export type FileView = 'picture' | 'video' | 'audio' | 'document' | 'none'

/**
 * Types left out here, such as "zip", end up as "none".
 */
const viewByType: Partial<Record<FileType, FileView>> = {
  picture: 'picture',
  mp4: 'video',
  mp3: 'audio',
  doc: 'document',
  xls: 'document',
  ppt: 'document',
  pdf: 'document',
  txt: 'document',
}

export function fileViewOf(file: Attachment): FileView {
  // "tiff" is in no list, so it has to be caught before the lookup; its icon remains that of an
  // unknown file.
  return file.extension === 'tiff' ? 'document' : (viewByType[fileTypeOf(file)] ?? 'none')
}

const megabytes = (bytes: number) => `${(bytes / 1024 / 1024).toFixed(3)}MB`

/** "(1.204MB)", and "(0.500MB/1.204MB)" while it arrives. */
export function fileSizeText({ size = 0 }: Pick<Attachment, 'size'>, received?: number): string {
  // An undefined `received` is left out, while 0 is shown: of 1048576 bytes, "(0.000MB/1.000MB)".
  return `(${[received, size].flatMap((bytes) => (bytes === undefined ? [] : megabytes(bytes))).join('/')})`
}
