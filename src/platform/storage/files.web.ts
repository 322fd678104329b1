import type { Files } from '@/platform/types'

// Storage may be switched off or full; then every access throws.
export const files: Files = {
  read(name) {
    try {
      return localStorage.getItem(name)
    } catch {
      return null
    }
  },
  write(name, text) {
    try {
      localStorage.setItem(name, text)
      return true
    } catch {
      return false
    }
  },
  remove(name) {
    try {
      localStorage.removeItem(name)
    } catch {
      // Nothing is kept where nothing can be removed.
    }
  },
}
