import type { Links } from '@/platform/types'

const WEB = ['http:', 'https:']
const OTHER_APPS = ['mailto:', 'tel:', 'sms:']

export const links: Links = {
  async open(url) {
    const { protocol, href } = new URL(url, window.location.href)
    if (!WEB.includes(protocol) && !OTHER_APPS.includes(protocol))
      throw new Error('No app opens this address')
    const link = document.createElement('a')
    link.href = href
    link.rel = 'noopener noreferrer'
    if (WEB.includes(protocol)) link.target = '_blank'
    link.click()
  },
  async openAppSettings() {
    throw new Error('A browser has no app settings')
  },
}
