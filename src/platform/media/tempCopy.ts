import { File, Paths } from 'expo-file-system'
import ReactNativeBlobUtil from 'react-native-blob-util'

/** Removes a copy that the app made for itself. */
export function removeCopy(uri: string): void {
  try {
    new File(uri).delete()
  } catch {
    // The system clears such files when it needs the room.
  }
}

/** Makes a copy of what another app lends; a cloud may take long to send it. */
export async function makeCopy(uri: string): Promise<string> {
  const copy = new File(Paths.cache, `copy-${Date.now()}`).uri
  try {
    await ReactNativeBlobUtil.fs.cp(uri, copy)
    return copy
  } catch (failure) {
    // Where the phone is full, the part that fitted would keep it so.
    removeCopy(copy)
    throw failure
  }
}
