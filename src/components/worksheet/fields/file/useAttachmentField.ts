/*
 * Joins the files a field already holds to the uploads still under way, and keeps the form told of
 * both. The upload list sends a file through `send`, and what comes back stored is appended to the
 * form's list and reported through `update`. While that list has entries, the field is marked busy
 * in the form, with a text and a way to cancel them all.
 */
import { computed, onScopeDispose, watch } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'
import type { UploadOptions } from '@/api/UploadApi'
import { valueOf, type Attachment } from '@/core/fields'
import { useRecordAccess } from '@/hooks/access/recordAccess'
import { useUploads } from '@/hooks/upload/useUploads'
import { t } from '@/locales'
import { toast } from '@/platform'
import { openDownload } from '../../viewers/filePages'
import { useFormSurroundings, type EditorProps } from '../editor'

type Props = Readonly<EditorProps<'IMAGE' | 'FILE'>>

/** What the editors of pictures and of files have in common. `update` reports the field's new list. */
export function useAttachmentField(props: Props, update: (files: Attachment[]) => void) {
  const form = useFormSurroundings()
  const access = useRecordAccess()

  /** Two files may arrive before the field is drawn again, so the form's own list counts. */
  const current = () => valueOf(props.field.type, form.values[props.field.id]) as Attachment[] | undefined

  const upload = (file: File, options: UploadOptions) =>
    props.field.type === 'IMAGE'
      ? access.upload(file, form.worksheetId, options)
      : access.uploadLarge(file, options)

  /** A form has many fields: a refusal says which one it is about. */
  async function send(file: File, options: UploadOptions) {
    try {
      return await upload(file, { ...options, ownWords: true })
    } catch (error) {
      // An aborted upload or an error of another kind gives `false` here, so neither brings a
      // toast. The error is thrown on either way, for the upload list to deal with.
      const words = error instanceof RequestFailure && !options.signal?.aborted && error.words
      if (words) toast(`${props.field.name}: ${words}`, { duration: 3000 })
      throw error
    }
  }

  const { uploads, add, retry, remove, removeAll } = useUploads(send, (stored) =>
    update([...(current() ?? []), stored]),
  )

  // An empty list passes undefined, which takes the busy mark away.
  watch(uploads, ({ length }) =>
    form.setBusy(props.field.id, length ? { describe: describeWork, cancel: removeAll } : undefined),
  )
  onScopeDispose(() => form.setBusy(props.field.id))

  function describeWork() {
    // One failed upload is enough for the failure text, even while others still run.
    const hasFailed = uploads.value.some(({ hasFailed }) => hasFailed)
    return t(`uniApp.worksheetForm.${hasFailed ? 'uploadFailedTip' : 'uploadingFile'}`)
  }

  const files = computed(() => props.modelValue ?? [])
  // In a field for one file, an upload counts like a stored file: 0 files and 1 upload already
  // make `mayAdd` false.
  return {
    files,
    uploads,
    mayAdd: computed(
      () => !props.disabled && (props.field.extra.multiple || !(files.value.length + uploads.value.length)),
    ),
    add,
    retry,
    cancel: remove,

    removeFile({ id }: Attachment) {
      update((current() ?? []).filter((file) => file.id !== id))
    },

    download(file: Attachment) {
      const { worksheetId, recordId } = form
      openDownload(file, access.isMember ? { worksheetId, recordId, field: props.field } : undefined)
    },
  }
}
