import { File, Paths } from 'expo-file-system'
import type { Files } from './types'

const fileOf = (name: string) => new File(Paths.document, name)

export const files: Files = {
  read(name) {
    try {
      const file = fileOf(name)
      return file.exists ? file.textSync() : null
    } catch {
      return null
    }
  },
  write(name, text) {
    try {
      fileOf(name).write(text)
      return true
    } catch {
      return false
    }
  },
  remove(name) {
    try {
      const file = fileOf(name)
      if (file.exists) file.delete()
    } catch {
      // What cannot be removed is overwritten at the next write.
    }
  },
}
