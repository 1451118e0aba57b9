/** The body of every successful answer; only the token endpoint answers without it. */
export interface ApiReply<T> {
  code: number | string
  data: T
  message: string
}

/** One page of a list; `total` counts the items of all pages. */
export interface PageResult<T> {
  records: T[]
  total: number
}

export interface PageQuery {
  page: number
  size: number
  /** A field, a comma and a direction: "createdAt,DESC". */
  sort?: string
}

/** What a refusal may carry. Which fields are there depends on the endpoint. */
export interface ApiErrorBody {
  code?: number | string
  message?: string
  detail?: string
  error?: string
  error_description?: string
  fieldErrors?: { field?: string; message: string }[]
  data?: { error_description?: string } | null
}

/** Addresses of one picture by size. */
export interface PictureSizes {
  400: string
  original: string
}
