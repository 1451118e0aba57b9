import type { AreaValue } from '@/core/fields/types'
import { apiRequest } from './client/apiRequest'
import { publicRequest } from './client/publicRequest'
import { pathsUnder, Service } from './service'

const platform = pathsUnder('/platform/api/v1/t')

export class AreaApi extends Service {
  /** The region that an address lies in. */
  codec = (query: { keyword: string }) => apiRequest.get<AreaValue | null>(platform`/area/codec`, query)
  /** For public forms. Where the platform answers members only, its refusal isn't shown. */
  publicCodec = (query: { keyword: string }) =>
    publicRequest.get<AreaValue | null>(platform`/area/codec`, query, { ownWords: true })
}
