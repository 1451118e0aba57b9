import { getRuntimeConfig } from '@/app/siteConfiguration'
import type { Attachment } from '@/core/fields/types'
import { sendRequest } from '@/platform'
import { refreshAccessToken } from './client/refreshToken'
import { bearer } from './client/requestClient'
import { session } from './client/session'
import { Service, tenant, tenantPublic } from './service'
import type { ApiReply } from './types/replies'
import type { AttachmentPurpose } from './types/worksheets'

/** Stores single files. Large ones go to the object store instead and are registered afterwards. */
export class UploadApi extends Service {
  /** Shows nothing itself: any answer of the server resolves, also a refusal, so callers look at its `code`. */
  async upload(
    file: Blob,
    functionName: AttachmentPurpose,
    businessId = '',
    onProgress?: (share: number) => void,
  ): Promise<ApiReply<Attachment>> {
    const form = new FormData()
    form.append('file', file)
    form.append('functionName', functionName)
    if (businessId) form.append('businessId', businessId)

    const path = functionName === 'PUBLIC_WORKSHEET' ? tenantPublic`/attachments` : tenant`/attachments`
    const send = () =>
      sendRequest({
        url: getRuntimeConfig('endpoint.default') + path,
        method: 'POST',
        data: form,
        header: { ...bearer(session.token()), 'x-tenant-id': session.tenantId() },
        onUploadProgress: onProgress,
      })

    let answer = await send()
    const isExpired = answer.statusCode === 401 && session.token()
    if (isExpired && (await refreshAccessToken())) answer = await send()
    if (typeof answer.data !== 'object' || !answer.data) throw answer
    return answer.data as ApiReply<Attachment>
  }
}
