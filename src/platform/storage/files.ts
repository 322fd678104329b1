import { File, Paths } from 'expo-file-system'
import type { Files } from '@/platform/types'

const fileOf = (name: string) => new File(Paths.document, name)
/** A text is written here first: an app that ends in the middle must not lose the one that was there. */
const freshFileOf = (name: string) => fileOf(`${name}.new`)

export const files: Files = {
  read(name) {
    try {
      // While the new one takes its place the old one is gone for a moment.
      const file = [fileOf(name), freshFileOf(name)].find(({ exists }) => exists)
      return file?.textSync() ?? null
    } catch {
      return null
    }
  },
  write(name, text) {
    try {
      const fresh = freshFileOf(name)
      fresh.write(text)
      fresh.moveSync(fileOf(name), { overwrite: true })
      return true
    } catch {
      return false
    }
  },
  remove(name) {
    try {
      for (const file of [freshFileOf(name), fileOf(name)]) if (file.exists) file.delete()
    } catch {
      // What cannot be removed is overwritten at the next write.
    }
  },
}
