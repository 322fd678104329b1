import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import type { View } from 'react-native'
import type { Box, MessageBubbleProps } from '@/chat/bubbleTypes'
import { measureAnchor } from '@/ui/popover/anchor'
import { BubbleClone, contentOf } from './BubbleClone'
import { PRESSED_SCALE } from './bubbleShape'

const measured = async (view: View | null): Promise<Box | null> => {
  const box = await measureAnchor(view)
  return box?.width && box.height ? box : null
}

/** The box of a bubble that is still drawn smaller by the press, as it will be again at rest. */
function atRest(now: Box | null, before: Box | null): Box | null {
  const scale = now && before ? now.width / before.width : 1
  // Boxes come rounded.
  if (!now || !before || scale >= 1 || scale < PRESSED_SCALE - 0.01) return now
  const { width, height } = before
  return { width, height, x: now.x - (width - now.width) / 2, y: now.y - (height - now.height) / 2 }
}

/** What fingers do on a bubble. Made once for each, they always act for its latest state. */
function createBubbleTouches(latest: RefObject<MessageBubbleProps>, bubble: RefObject<View | null>) {
  let before: Box | null = null
  const now = () => measured(bubble.current)
  const find = async () => {
    const box = atRest(await now(), before)
    return box && { ...box, now }
  }
  return {
    async measure() {
      before = await now()
    },
    async hold(x: number, y: number) {
      const rect = await find()
      const { message, onLongPress } = latest.current
      onLongPress?.(message, { x, y, rect, clone: rect && <BubbleClone {...contentOf(latest.current)} /> })
    },
    async holdMiddle() {
      const { x, y, width, height } = (await now()) ?? { x: 0, y: 0, width: 0, height: 0 }
      const { message, onLongPress } = latest.current
      onLongPress?.(message, { x: x + width / 2, y: y + height / 2, rect: null, clone: null })
    },
    reply: () => latest.current.onReply?.(latest.current.message),
    async quick(x: number, y: number) {
      const rect = await find()
      latest.current.onQuickReact?.(latest.current.message, { x, y }, rect)
    },
  }
}

/** Only messages that the service has answer fingers. */
export function useBubbleActs(props: MessageBubbleProps, bubble: RefObject<View | null>) {
  const { message, selecting, onLongPress, onReply, onQuickReact } = props
  const latest = useRef(props)
  useLayoutEffect(() => {
    latest.current = props
  })
  const [{ measure, hold, holdMiddle, reply, quick }] = useState(() => createBubbleTouches(latest, bubble))
  const answers = !selecting && message.id > 0 && !message.sending && !message.failed
  const isAlive = answers && !message.isDeleted
  return {
    measure,
    holdMiddle,
    onHold: answers && onLongPress ? hold : undefined,
    onSwipe: isAlive && onReply ? reply : undefined,
    onDoubleTap: isAlive && onQuickReact ? quick : undefined,
  }
}
