/** What the object store asks for beside the file. The server signs it; nobody else reads more than the key. */
export interface UploadKeys {
  /** The name under which the store keeps the file. */
  key: string
  policy: string
  'q-sign-algorithm': string
  'q-ak': string
  'q-signature': string
  'q-key-time': string
  /** The host that takes the upload. */
  cosHost: string
}
