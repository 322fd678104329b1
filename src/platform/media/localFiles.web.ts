/** Read through its address, a large file would be copied into memory first. */
const files = new Map<string, Blob>()

/** An address under which the page can show the file. */
export function addressOf(file: Blob): string {
  const uri = URL.createObjectURL(file)
  files.set(uri, file)
  return uri
}

export async function fileAt(uri: string): Promise<Blob> {
  return files.get(uri) ?? (await fetch(uri)).blob()
}

export function forgetFile(uri: string): void {
  if (files.delete(uri)) URL.revokeObjectURL(uri)
}
