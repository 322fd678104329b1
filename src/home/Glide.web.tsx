import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import { type CellMove, GLIDE_MS, moveOffset } from './listMoveRules'

const GLIDE: KeyframeAnimationOptions = {
  duration: GLIDE_MS,
  // The same curve as on the phone.
  easing: 'cubic-bezier(0.3333, 0.6667, 0.6667, 1)',
  // On top of what an earlier glide has left to go.
  composite: 'add',
}

/** Lets a row glide from its old place. A lasting offset would lengthen the page that the browser scrolls. */
export function Glide({ move: { seq, shift, limit }, children }: { move: CellMove; children: ReactNode }) {
  const row = useRef<View>(null)
  useLayoutEffect(() => {
    const element = elementOf(row.current)
    if (!element || shift === 0) return
    // Else Chromium may draw it by the style that it had while another screen covered the list: hidden.
    element.style.setProperty('--move', String(seq))
    element.animate({ transform: [`translateY(${moveOffset(0, shift, limit)}px)`, 'translateY(0)'] }, GLIDE)
  }, [seq, shift, limit])
  return <View ref={row}>{children}</View>
}
