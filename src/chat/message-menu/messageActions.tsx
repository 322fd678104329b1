import { type ReactElement, useEffect } from 'react'
import { Dimensions, StyleSheet } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import type { BubblePlace, Point } from '@/chat/bubbleTypes'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { haptic } from '@/ui/haptics'
import { Dim } from '@/ui/layers/Dim'
import { type OverlayControl, showOverlay } from '@/ui/layers/overlay'
import { reduceMotionNow, spring, timing } from '@/ui/motion/motion'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { flyEmoji, reactionLanding } from './emojiFlight'
import { barBox, followMenuFinger, forgetMenuFinger } from './menuFinger'
import type { MessageActionFlags } from './messageMenuRules'
import { ReactionBar } from './ReactionBar'
import { REACTION_EMOJIS } from './reactionEmojis'
import { useDrift } from './useDrift'

const WIDTH = 220
const LIFT_EXIT_MS = 700

export interface MessageActionsOptions {
  message: Message
  isOwn: boolean
  myId: number | null | undefined
  /** Where the finger pressed, in the window. */
  at: Point
  /** The bubble's box in the window. */
  rect: BubblePlace | null
  /** A copy of the bubble to lift over the dimmed screen. */
  clone: ReactElement | null
  actions: MessageActionFlags
  onReact?: (emoji: string) => void
  onReply?: () => void
  onCopy?: () => void
  onForward?: () => void
  onSave?: () => void
  onEdit?: () => void
  onSelect?: () => void
  onDelete?: () => void
  onReport?: () => void
  /** Rows of the caller's own, before the report. */
  extra?: readonly PopoverItem[]
  onClose?: () => void
}

function menuRows(options: MessageActionsOptions): PopoverItem[] {
  const { message, actions, extra = [], onReport } = options
  const isPicture = message.type === 'image' || message.type === 'video'
  const saveLabel = t(isPicture ? 'save.toGallery' : 'save.toDownloads')
  const rows: [on: boolean, onPress: (() => void) | undefined, row: PopoverItem][] = [
    [actions.reply, options.onReply, { key: 'reply', label: t('chat.reply'), icon: menuIcon('reply') }],
    [actions.copy, options.onCopy, { key: 'copy', label: t('common.copy'), icon: menuIcon('copy') }],
    [
      actions.forward,
      options.onForward,
      { key: 'forward', label: t('chat.forward'), icon: menuIcon('forward') },
    ],
    [actions.save, options.onSave, { key: 'save', label: saveLabel, icon: menuIcon('download') }],
    [actions.edit, options.onEdit, { key: 'edit', label: t('common.edit'), icon: menuIcon('edit') }],
    [actions.select, options.onSelect, { key: 'select', label: t('chat.select'), icon: menuIcon('done') }],
    [
      actions.delete,
      options.onDelete,
      { key: 'delete', label: t('common.delete'), icon: menuIcon('trash'), danger: true },
    ],
  ]
  const own = rows.flatMap(([on, onPress, row]) => (on && onPress ? [{ ...row, onPress }] : []))
  const report: PopoverItem = {
    key: 'report',
    label: t('abuse.title'),
    icon: menuIcon('flag'),
    danger: true,
    onPress: onReport,
  }
  return [...own, ...extra, ...(onReport ? [report] : [])]
}

/** The middle of an emoji of the measured bar. */
function slotMiddle(index: number): Point {
  const { x, y, width, height, count } = barBox.get()
  return { x: x + ((index + 0.5) * width) / (count || REACTION_EMOJIS.length), y: y + height / 2 }
}

/** Opens the menu of a message out of its bubble. */
export function openMessageActions(options: MessageActionsOptions): { close: () => void } {
  const { message, isOwn, myId, at, rect, clone, actions, onReact } = options
  const mine = message.reactions?.find((reaction) => reaction.userId === myId)?.emoji ?? null
  const pivot = at.x > Dimensions.get('window').width / 2 ? 0.85 : 0.15

  const react = (emoji: string, from: Point | null) => {
    haptic('select')
    if (from && rect && emoji !== mine && !reduceMotionNow()) {
      flyEmoji(emoji, from, reactionLanding(rect, isOwn))
    }
    menu.close()
    onReact?.(emoji)
  }
  const reactAt = (index: number) => {
    const emoji = REACTION_EMOJIS[index]
    if (emoji) react(emoji, slotMiddle(index))
  }
  const canReact = actions.react && onReact !== undefined

  followMenuFinger(at, canReact ? reactAt : null)
  const lift = showOverlay(
    (overlay) => <LiftLayer overlay={overlay} rect={rect} clone={clone} isOwn={isOwn} />,
    {
      exitMs: LIFT_EXIT_MS,
    },
  )
  const menu = openPopover({
    anchor: rect ? { x: at.x, y: rect.y, width: 0, height: rect.height } : at,
    prefer: softKeyboard.isShown() ? 'above' : 'auto',
    haptic: 'longPress',
    dim: false,
    width: WIDTH,
    items: menuRows(options),
    header: canReact
      ? ({ progress }) => <ReactionBar mine={mine} pivot={pivot} progress={progress} onPick={react} />
      : undefined,
    accessibilityLabel: t('chat.messageOptions'),
    onClose: () => {
      forgetMenuFinger()
      lift.close()
      options.onClose?.()
    },
    onClosed: lift.remove,
  })
  return { close: menu.close }
}

interface LiftLayerProps {
  overlay: OverlayControl
  rect: BubblePlace | null
  clone: ReactElement | null
  isOwn: boolean
}

/** In a box measured a little too narrow the copy's lines would wrap differently. */
const SPARE_WIDTH = 2

/** The dimmed screen with the bubble in question raised over it. */
function LiftLayer({ overlay, rect, clone, isOwn }: LiftLayerProps) {
  const { closing } = overlay
  const lift = useSharedValue(0)
  const gone = useSharedValue(0)
  const drift = useDrift(rect)
  const driftAtClose = useSharedValue(0)
  useEffect(() => lift.set(withSpring(1, spring.snap)), [lift])
  useEffect(() => {
    if (!closing) return
    driftAtClose.set(drift.get())
    gone.set(withTiming(1, timing.fadeOut))
  }, [closing, gone, drift, driftAtClose])
  const style = useAnimatedStyle(() => {
    // What the menu was left for often moves the list; a copy that fades beside its bubble reads double.
    const isBeside = gone.get() > 0 && Math.abs(drift.get() - driftAtClose.get()) > 1
    return {
      opacity: isBeside ? 0 : 1 - gone.get(),
      transform: [{ translateY: drift.get() }, { scale: 0.97 + 0.03 * lift.get() }],
    }
  })
  return (
    <>
      <Dim visible={!closing} />
      {rect && clone && (
        <Animated.View
          aria-hidden
          style={[
            styles.clone,
            { left: isOwn ? rect.x - SPARE_WIDTH : rect.x, width: rect.width + SPARE_WIDTH },
            { top: rect.y, height: rect.height },
            style,
          ]}
        >
          {clone}
        </Animated.View>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  clone: { position: 'absolute', pointerEvents: 'none' },
})
