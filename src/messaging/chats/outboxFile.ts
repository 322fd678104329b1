import { files } from '@/platform/storage/files'

// One file an account; written whole, so a crash leaves the old one or the new one.
const nameOf = (userId: number) => `tavik-outbox-${userId}.json`

export const readOutboxText = (userId: number): string | null => files.read(nameOf(userId))

/** Without a text the file goes. */
export function writeOutboxText(userId: number, text: string | null): void {
  if (text === null) files.remove(nameOf(userId))
  else files.write(nameOf(userId), text)
}
