import type { LocalFile } from '@/platform/types'
import { fileAt } from './localFiles.web'

export async function uploadForm(field: string, { uri, name, mimeType }: LocalFile): Promise<FormData> {
  const form = new FormData()
  form.append(field, new File([await fileAt(uri)], name, { type: mimeType }))
  return form
}
