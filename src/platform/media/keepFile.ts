import { File, Paths } from 'expo-file-system'

/** Whether the next run of the app can still read what was chosen in this one. */
export const filesStay = true

/** Moves a file that the app made to where the system never clears up. Its new address, or null when it stays. */
export function keepFile(uri: string, name: string): string | null {
  try {
    const kept = new File(Paths.document, name)
    new File(uri).moveSync(kept)
    return kept.uri
  } catch {
    return null
  }
}
