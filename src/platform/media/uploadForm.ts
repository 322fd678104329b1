import type { LocalFile } from '@/platform/types'

/** React Native's own form, of which the request reads the parts. */
type PhoneForm = FormData & { getParts: () => Record<string, unknown>[] }

const escaped = (name: string) => name.replace(/["\r\n]/g, (char) => encodeURIComponent(char))

/** The body of an upload with one file in it; the file is read as it is sent. */
export async function uploadForm(field: string, { uri, name, mimeType }: LocalFile): Promise<FormData> {
  const form = new FormData() as PhoneForm
  form.append(field, { uri, name, type: mimeType } as unknown as Blob)
  const parts = form.getParts()
  // The name would go percent-encoded, which no service undoes; a browser sends it as it is.
  const headers = {
    'content-disposition': `form-data; name="${field}"; filename="${escaped(name)}"`,
    'content-type': mimeType,
  }
  form.getParts = () => parts.map((part) => ({ ...part, headers }))
  return form
}
