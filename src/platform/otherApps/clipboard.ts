import { setStringAsync } from 'expo-clipboard'
import type { Clipboard } from '@/platform/types'

export const clipboard: Clipboard = {
  async copy(text) {
    await setStringAsync(text)
  },
}
