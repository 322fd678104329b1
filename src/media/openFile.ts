import { absoluteUrl } from '@/core/serverAddress'
import { links } from '@/platform/links'

/** Hands a message's file to whatever can open its address. Never fails. */
export async function openFile(file: {
  fileUrl: string | null
  fileName?: string | null
  type?: string
}): Promise<void> {
  const url = absoluteUrl(file.fileUrl)
  if (url) await links.open(url).catch(() => {})
}
