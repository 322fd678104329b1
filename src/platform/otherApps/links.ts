import { Linking } from 'react-native'
import type { Links } from '@/platform/types'

export const links: Links = {
  async open(url) {
    await Linking.openURL(url)
  },
  openAppSettings: () => Linking.openSettings(),
}
