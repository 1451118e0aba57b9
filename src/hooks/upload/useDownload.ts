import { onScopeDispose, ref, shallowRef } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { fetchFile } from '@/api/fetchFile'
import type { Attachment } from '@/core/fields'
import { downloads } from '@/platform'

/** One file on its way to the phone, where it stays: the next time it is there at once. */
export function useDownload({ id, name, url }: Attachment) {
  const kept = `_downloads/${id}_${name}`
  const content = shallowRef<Blob>()
  /** The bytes that have arrived; undefined while nothing is under way. */
  const received = ref<number>()

  const giveUp = new AbortController()
  onScopeDispose(() => giveUp.abort())

  void downloads.find(kept).then((found) => (content.value ??= found))

  async function start() {
    received.value = 0
    const onProgress = (bytes: number) => (received.value = bytes)
    const file = await quietly(fetchFile(url.original, { onProgress, signal: giveUp.signal }))
    received.value = undefined
    if (!file) return
    content.value = file
    await downloads.keep(kept, file)
  }

  return { content, received, start }
}
