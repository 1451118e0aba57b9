import type { Attachment } from '@/core/fields/types'
import { apiRequest } from './client/apiRequest'
import { publicRequest } from './client/publicRequest'
import { Service, tenant, tenantPublic } from './service'
import type { ApiReply } from './types/replies'
import type { AttachmentPurpose } from './types/worksheets'

export interface UploadOptions {
  onProgress?: (share: number) => void
  signal?: AbortSignal
  /** The caller shows a failure where the file stands. */
  ownWords?: true
}

/** Stores single files. Large ones go to the object store instead and are registered afterwards. */
export class UploadApi extends Service {
  upload(
    file: Blob,
    functionName: AttachmentPurpose,
    businessId = '',
    { onProgress, ...options }: UploadOptions = {},
  ) {
    const form = new FormData()
    form.append('file', file)
    form.append('functionName', functionName)
    if (businessId) form.append('businessId', businessId)

    const isPublic = functionName === 'PUBLIC_WORKSHEET'
    return (isPublic ? publicRequest : apiRequest).request<ApiReply<Attachment>>({
      ...options,
      url: isPublic ? tenantPublic`/attachments` : tenant`/attachments`,
      method: 'POST',
      data: form,
      // However long the line takes.
      timeout: 0,
      onUploadProgress: onProgress,
    })
  }
}
