/** One picture of a form. The new ones lie in the file fields of the same upload, under their `name`. */
export interface UploadImageItem {
  /** The server's id of a picture it has; empty for a new one. */
  resourceId: string
  /** Where it is shown from: a file on the phone, or the server's address. */
  path: string
  uri?: string
  /** "delete" is a picture of the server that the person removed. */
  type: 'normal' | 'add' | 'delete'
  name: string
  /** Its position in the list. */
  rank: number
}
