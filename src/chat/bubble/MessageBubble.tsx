import { Avatar } from '@/avatars/Avatar'
import { memo, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { Box, MessageBubbleProps } from '@/chat/bubbleTypes'
import { useName } from '@/core/displayNames'
import { usePrefs } from '@/core/prefs'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { holdAction } from '@/platform/holdAction'
import { LightView } from '@/platform/lightViews'
import { TransitionView } from '@/platform/TransitionView'
import { swapIn, swapOut } from '@/ui/chatAnim'
import { duration } from '@/ui/motion'
import { Moving } from '@/ui/Moving'
import { measureAnchor } from '@/ui/popover/anchor'
import { accentA, colors, fonts, washes, whiteA } from '@/ui/theme'
import { transition } from '@/ui/transition'
import { BubbleContent, type BubbleContentProps } from './BubbleContent'
import { BubbleTouch } from './BubbleTouch'
import { useTextSizes } from './chatSized'
import { FailureRow } from './FailureRow'
import { ReactionChips } from './ReactionChips'
import { reactionTally } from './reactionTally'
import { RowCheck } from './RowCheck'
import { SenderTap } from './SenderTap'
import { SystemLine } from './SystemLine'
import { useFailureShake, useJumpFlash, useSlowSend } from './useRowMoments'

const SELECT_SHIFT = 36

/** One row of a conversation. It draws again only when one of its props changes. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, welcomeLines, callPair, myId } = props
  if (message.type === 'system') {
    return <SystemLine m={message} welcomeLines={welcomeLines} callPair={callPair} myId={myId} />
  }
  return <BubbleRow {...props} />
})

const measured = async (view: View | null): Promise<Box | null> => {
  const box = await measureAnchor(view)
  return box?.width && box.height ? box : null
}

const PRESSED_SCALE = 0.97

/** The box of a bubble that is still drawn smaller by the press, as it will be again at rest. */
function atRest(now: Box | null, before: Box | null): Box | null {
  const scale = now && before ? now.width / before.width : 1
  // Boxes come rounded.
  if (!now || !before || scale >= 1 || scale < PRESSED_SCALE - 0.01) return now
  const { width, height } = before
  return { width, height, x: now.x - (width - now.width) / 2, y: now.y - (height - now.height) / 2 }
}

function contentOf(props: MessageBubbleProps): BubbleContentProps {
  const { message, isOwn = false, isGroup = false, replied, contentIsCaption, service, album, myId } = props
  const withAvatar = isGroup && !isOwn
  return { m: message, isOwn, replied, contentIsCaption, service, album, myId, withAvatar }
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
function useBubbleActs(props: MessageBubbleProps, bubble: RefObject<View | null>) {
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

function failuresOf(message: Message, album: Message[] | undefined): Message[] {
  if (album && album.length > 1 && !message.isDeleted) return album.filter((tile) => tile.failed)
  return message.failed ? [message] : []
}

function BubbleRow(props: MessageBubbleProps) {
  const {
    message,
    isOwn = false,
    isGroup = false,
    showAvatar = false,
    selecting = false,
    selected = false,
  } = props
  const { album, myId, onToggleReaction, onRetry, onDiscard, onOpenSender } = props
  const compact = usePrefs((prefs) => prefs.density === 'compact')
  const bubble = useRef<View>(null)
  const { measure, holdMiddle, ...acts } = useBubbleActs(props, bubble)
  const [pressed, setPressed] = useState(false)
  const press = (down: boolean) => {
    if (down) void measure()
    setPressed(down)
  }
  const shake = useFailureShake(!!message.failed)
  const flash = useJumpFlash(props.highlight ?? 0)
  const slow = useSlowSend(!!message.sending && !(album && album.length > 1))

  const withAvatar = isGroup && !isOwn
  const failures = isOwn && (onRetry || onDiscard) ? failuresOf(message, album) : []
  const tally = reactionTally(message, myId)
  const openSender = onOpenSender && !selecting ? () => onOpenSender(message) : undefined

  return (
    <LightView style={showAvatar ? (compact ? styles.compactStart : styles.start) : styles.next}>
      {props.mentioned && !message.isDeleted && (
        <View style={styles.mention}>
          <View style={styles.mentionTint} />
        </View>
      )}
      {selecting && selected && <Moving entering={swapIn} exiting={swapOut} style={styles.tint} />}
      {flash && <TransitionView style={[styles.band, flash.lit ? styles.lit : styles.unlit]} />}
      <BubbleTouch
        {...acts}
        onPressed={press}
        shift={shake?.x ?? (selecting && !isOwn ? SELECT_SHIFT : 0)}
        shiftMs={shake?.ms}
        style={[styles.area, isOwn ? styles.ownArea : styles.otherArea]}
      >
        {withAvatar && <SenderAvatar message={message} shown={showAvatar} onPress={openSender} />}
        <LightView style={[styles.column, isOwn && styles.ownColumn, withAvatar && styles.besideAvatar]}>
          {withAvatar && showAvatar && <SenderName message={message} onPress={openSender} />}
          <TransitionView
            ref={bubble}
            testID="bubble"
            {...(acts.onHold && holdAction(t('chat.messageOptions'), holdMiddle))}
            style={[
              isOwn ? styles.ownBubble : styles.otherBubble,
              (slow || message.isDeleted) && styles.dim,
              pressed && styles.pressed,
              flash?.grown && styles.grown,
            ]}
          >
            <BubbleContent {...contentOf(props)} onOpenMedia={props.onOpenMedia} onJumpTo={props.onJumpTo} />
            {pressed && <View style={[styles.shade, isOwn ? styles.ownShade : styles.otherShade]} />}
          </TransitionView>
          {failures.length > 0 && <FailureRow failures={failures} onRetry={onRetry} onDiscard={onDiscard} />}
          {tally.length > 0 && (
            <ReactionChips
              tally={tally}
              isOwn={isOwn}
              disabled={selecting}
              onToggle={onToggleReaction && ((emoji) => onToggleReaction(message, emoji))}
            />
          )}
        </LightView>
      </BubbleTouch>
      {selecting && <RowCheck message={message} selected={selected} onToggle={props.onToggleSelect} />}
    </LightView>
  )
}

interface SenderProps {
  message: Message
  onPress?: () => void
}

function SenderAvatar({ message, shown, onPress }: SenderProps & { shown: boolean }) {
  const name = useName(message.senderId, message.senderName)
  if (!shown) return <View style={styles.noAvatar} />
  return (
    <SenderTap name={name} onPress={onPress}>
      <Avatar
        size="xs"
        name={name}
        id={message.senderId}
        userId={message.senderId}
        uri={message.senderAvatar}
      />
    </SenderTap>
  )
}

function SenderName({ message, onPress }: SenderProps) {
  const name = useName(message.senderId, message.senderName)
  const sizes = useTextSizes()
  return (
    <SenderTap name={name} onPress={onPress}>
      <Text numberOfLines={1} style={[styles.name, sizes.small]}>
        {name}
      </Text>
    </SenderTap>
  )
}

/** The copy of a bubble that the actions menu lifts over the dimmed screen. */
function BubbleClone(props: BubbleContentProps) {
  return (
    <View style={[styles.clone, props.isOwn && styles.ownClone]}>
      <View style={[props.isOwn ? styles.ownBubble : styles.otherBubble, props.m.isDeleted && styles.dim]}>
        <BubbleContent {...props} clone />
      </View>
    </View>
  )
}

const bubble = {
  maxWidth: '100%',
  borderRadius: 14,
  overflow: 'hidden',
  ...transition('all', 200),
} as const

const fill = { ...StyleSheet.absoluteFill, pointerEvents: 'none' } as const

const styles = StyleSheet.create({
  start: { paddingTop: 10 },
  compactStart: { paddingTop: 3 },
  next: { paddingTop: 2 },
  mention: { ...fill, borderLeftWidth: 2, borderLeftColor: colors.busy },
  mentionTint: { ...fill, backgroundColor: colors.busy, opacity: 0.09 },
  // It leaves as the last child, and belongs behind the bubble all the same.
  tint: { ...fill, zIndex: -1, backgroundColor: colors.bgActive },
  band: { ...fill, left: 4, right: 4, borderRadius: 12, backgroundColor: accentA(0.15) },
  lit: { opacity: 1, ...transition('opacity', duration.highlightIn) },
  unlit: { opacity: 0, ...transition('opacity', duration.highlightOut, 'ease-in-out') },
  area: { flexDirection: 'row', alignItems: 'flex-end', gap: 8, paddingHorizontal: 12 },
  ownArea: { justifyContent: 'flex-end' },
  otherArea: { justifyContent: 'flex-start' },
  noAvatar: { width: 32 },
  column: { maxWidth: '85%', flexShrink: 1, alignItems: 'flex-start' },
  /** The room that a selection needs to move the row aside. */
  besideAvatar: { marginRight: '15%' },
  ownColumn: { alignItems: 'flex-end' },
  name: { paddingHorizontal: 4, paddingBottom: 3, color: colors.accent, fontFamily: fonts.semibold },
  ownBubble: { ...bubble, borderBottomRightRadius: 4, backgroundColor: colors.bubbleMine },
  otherBubble: { ...bubble, borderBottomLeftRadius: 4, backgroundColor: colors.bubbleOther },
  dim: { opacity: 0.5 },
  pressed: { transform: [{ scale: PRESSED_SCALE }] },
  grown: { transform: [{ scale: 1.04 }] },
  shade: fill,
  ownShade: { backgroundColor: washes.pressedDark },
  otherShade: { backgroundColor: whiteA(0.06) },
  clone: { flex: 1, alignItems: 'flex-start' },
  ownClone: { alignItems: 'flex-end' },
})
