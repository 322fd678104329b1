import type { OwnWindow } from '@/platform/types'

export const ownWindow: OwnWindow = {
  read(name) {
    try {
      return sessionStorage.getItem(name)
    } catch {
      return null
    }
  },
  write(name, text) {
    try {
      sessionStorage.setItem(name, text)
    } catch {
      // Then the window begins like a new one.
    }
  },
}
