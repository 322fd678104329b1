import type { MouseEvent } from 'react'
import type { TextProps } from 'react-native'

/** The browser has the address to copy, and opens it elsewhere as its user is used to; a plain click is the app's. */
export const linkProps = (url: string, open: () => void): TextProps =>
  ({
    href: url,
    hrefAttrs: { target: '_blank', rel: 'noopener noreferrer' },
    onPress(event: MouseEvent) {
      if (event.ctrlKey || event.metaKey || event.shiftKey) return
      event.preventDefault()
      open()
    },
  }) as object
