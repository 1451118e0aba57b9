import { apiRequest } from './client/apiRequest'
import { publicRequest } from './client/publicRequest'

interface FileOptions {
  /** Says who is asking, if the file lies with the platform itself. Otherwise nobody learns it. */
  isSignedIn?: boolean
  onProgress?: (bytes: number) => void
  signal?: AbortSignal
}

/** The content of a file, from its own address. */
export function fetchFile(url: string, { isSignedIn = false, onProgress, signal }: FileOptions = {}) {
  return (isSignedIn ? apiRequest : publicRequest).request<Blob>({
    url,
    method: 'GET',
    responseType: 'blob',
    isStored: !isSignedIn,
    // However long the line takes.
    timeout: 0,
    onDownloadProgress: onProgress,
    signal,
  })
}
