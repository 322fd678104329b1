import type { Request } from 'express'
import 'multer'

/** An uploaded part, with the client's own file name. */
export interface UploadedPart {
  field: string
  name: string
  type: string
  bytes: Buffer
}

export function partOf(request: Request): UploadedPart | null {
  const file = Array.isArray(request.files) ? request.files[0] : undefined
  if (!file) return null
  return { field: file.fieldname, name: file.originalname, type: file.mimetype, bytes: file.buffer }
}
