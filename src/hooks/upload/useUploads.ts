import { computed, onScopeDispose, ref } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import type { UploadOptions } from '@/api/UploadApi'
import type { Attachment } from '@/core/fields'
import { generateKey } from '@/core/fields/keys'

/** A file on its way to the platform. One that failed stays until it is sent again or removed. */
export interface Upload {
  /** Made up by the phone: no stored file has it. */
  readonly id: string
  readonly file: File
  readonly percent: number
  readonly hasFailed: boolean
}

/** Sends files side by side. Each one answers for itself alone, in the order in which they arrive. */
export function useUploads(
  send: (file: File, options: UploadOptions) => Promise<Attachment>,
  onArrival: (stored: Attachment) => void,
) {
  const uploads = ref<Upload[]>([])
  const running = new Map<string, AbortController>()

  function change(id: string, news: Partial<Upload>) {
    uploads.value = uploads.value.map((upload) => (upload.id === id ? { ...upload, ...news } : upload))
  }

  function add(files: readonly File[]) {
    const added = files.map((file) => ({ id: generateKey(), file, percent: 0, hasFailed: false }))
    uploads.value = [...uploads.value, ...added]
    for (const upload of added) void start(upload)
  }

  async function start({ id, file }: Upload) {
    const controller = new AbortController()
    running.set(id, controller)
    change(id, { percent: 0, hasFailed: false })
    const onProgress = (share: number) => change(id, { percent: Math.round(share * 100) })
    const stored = await quietly(send(file, { onProgress, signal: controller.signal }))
    if (controller.signal.aborted) return
    running.delete(id)
    if (!stored) return change(id, { hasFailed: true })
    remove(id)
    onArrival(stored)
  }

  /** Takes an upload off the list. One that is still on its way ends. */
  function remove(id: string) {
    running.get(id)?.abort()
    running.delete(id)
    uploads.value = uploads.value.filter((upload) => upload.id !== id)
  }

  function removeAll() {
    for (const { id } of uploads.value) remove(id)
  }
  onScopeDispose(removeAll)

  return { uploads: computed(() => uploads.value), add, retry: start, remove, removeAll }
}
