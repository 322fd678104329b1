import { memo, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { hasBotParts } from '@/bots/botMessageRules'
import type { MessageBubbleProps } from '@/chat/bubbleTypes'
import { albumStatus } from '@/chat/texts/albumRules'
import { bubbleWords } from '@/chat/texts/bubbleWords'
import { shownName } from '@/core/displayNames'
import { usePrefs } from '@/core/prefs'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { useArriveByKeys } from '@/platform/keyboard/arriveByKeys'
import { LightView } from '@/platform/views/lightViews'
import { spokenView } from '@/platform/views/spokenView'
import { TransitionView } from '@/platform/views/TransitionView'
import { swapIn, swapOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import type { PlayedOnce } from '@/ui/motion/playedOnceTypes'
import { usePlayedOnce } from '@/ui/motion/usePlayedOnce'
import { accentA, colors, washes, whiteA } from '@/ui/theme'
import { contentOf } from './BubbleClone'
import { BubbleContent } from './BubbleContent'
import { sendStatus } from './BubbleMeta'
import { SenderAvatar, SenderName } from './BubbleSender'
import { bubbleShape } from './bubbleShape'
import { BubbleTouch } from './BubbleTouch'
import { FailureRow } from './FailureRow'
import { ReactionChips } from './ReactionChips'
import { reactionTally } from './reactionTally'
import { RowCheck } from './RowCheck'
import { SystemLine } from './SystemLine'
import { useBubbleActs } from './useBubbleActs'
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
  const pop = usePlayedOnce(bubble, flash && flash.pop)
  const slow = useSlowSend(!!message.sending && !(album && album.length > 1))

  const withAvatar = isGroup && !isOwn
  const failures = isOwn && (onRetry || onDiscard) ? failuresOf(message, album) : []
  const tally = reactionTally(message, myId)
  const content = contentOf(props)
  const words = bubbleWords(
    { ...props, message: content.m },
    shownName(message.senderId, message.senderName),
    isOwn ? sendStatus(album ? albumStatus(album) : message) : null,
  )
  const openSender = onOpenSender && !selecting ? () => onOpenSender(message) : undefined

  return (
    <LightView style={showAvatar ? (compact ? styles.compactStart : styles.start) : styles.next}>
      {props.mentioned && !message.isDeleted && (
        <View style={styles.mention}>
          <View style={styles.mentionTint} />
        </View>
      )}
      {selecting && selected && <Moving entering={swapIn} exiting={swapOut} style={styles.tint} />}
      {flash && <JumpLight motion={flash.light} />}
      <BubbleTouch
        {...acts}
        words={words}
        onPressed={press}
        shift={shake?.x ?? (selecting && !isOwn ? SELECT_SHIFT : 0)}
        shiftMs={shake?.ms}
        style={[styles.area, isOwn ? styles.ownArea : styles.otherArea]}
      >
        {withAvatar && <SenderAvatar message={message} shown={showAvatar} onPress={openSender} />}
        <LightView
          style={[
            styles.column,
            isOwn && styles.ownColumn,
            withAvatar && (hasBotParts(message) ? styles.withCards : styles.besideAvatar),
          ]}
        >
          {withAvatar && showAvatar && <SenderName message={message} onPress={openSender} />}
          <TransitionView
            ref={bubble}
            testID="bubble"
            {...spokenView(words, !!acts.onHold && { label: t('chat.messageOptions'), act: holdMiddle })}
            style={[
              isOwn ? bubbleShape.own : bubbleShape.other,
              (slow || message.isDeleted) && bubbleShape.dim,
              pressed && bubbleShape.pressed,
              pop,
            ]}
          >
            <BubbleContent {...content} onOpenMedia={props.onOpenMedia} onJumpTo={props.onJumpTo} />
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

function JumpLight({ motion }: { motion: PlayedOnce }) {
  const view = useRef<View>(null)
  useArriveByKeys(view, motion.delay)
  return <TransitionView ref={view} style={[styles.light, usePlayedOnce(view, motion)]} />
}

const fill = { ...StyleSheet.absoluteFill, pointerEvents: 'none' } as const

const styles = StyleSheet.create({
  start: { paddingTop: 10 },
  compactStart: { paddingTop: 3 },
  next: { paddingTop: 2 },
  mention: { ...fill, borderLeftWidth: 2, borderLeftColor: colors.busy },
  mentionTint: { ...fill, backgroundColor: colors.busy, opacity: 0.09 },
  // It leaves as the last child, and belongs behind the bubble all the same.
  tint: { ...fill, zIndex: -1, backgroundColor: colors.bgActive },
  light: { ...fill, left: 4, right: 4, borderRadius: 12, backgroundColor: accentA(0.15), opacity: 0 },
  area: { flexDirection: 'row', alignItems: 'flex-end', gap: 8, paddingHorizontal: 12 },
  ownArea: { justifyContent: 'flex-end' },
  otherArea: { justifyContent: 'flex-start' },
  // An album with its frame just fits.
  column: { maxWidth: '86%', flexShrink: 1, alignItems: 'flex-start' },
  /** The room that a selection needs to move the row aside. */
  besideAvatar: { marginRight: '14%' },
  /** Cards have a width of their own, and use all there is. */
  withCards: { marginRight: SELECT_SHIFT },
  ownColumn: { alignItems: 'flex-end' },
  shade: fill,
  ownShade: { backgroundColor: washes.pressedDark },
  otherShade: { backgroundColor: whiteA(0.06) },
})
