import { File } from 'expo-file-system'

/** Removes a copy that the app made for itself. */
export function removeCopy(uri: string): void {
  try {
    new File(uri).delete()
  } catch {
    // The system clears such files when it needs the room.
  }
}
