import { useState } from 'react'
import { PixelRatio, StyleSheet } from 'react-native'
import { ChangePop } from '@/chat/ChangeFade'
import type { Direction } from '@/i18n/direction'
import { formatClock } from '@/i18n/format'
import { isFa } from '@/i18n/langState'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { LightText, LightView } from '@/platform/views/lightViews'
import { Icon } from '@/ui/Icon'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { colors, fonts, washes, whiteA } from '@/ui/theme'
import type { TextSizes } from './chatSized'

type SendStatus = 'failed' | 'sending' | 'seen' | 'sent'

export function sendStatus({ failed, sending, isSeen }: Pick<Message, 'failed' | 'sending' | 'isSeen'>) {
  if (failed) return 'failed'
  if (sending) return 'sending'
  return isSeen ? 'seen' : 'sent'
}

const metaColor = (isOwn: boolean) => (isOwn ? whiteA(0.8) : colors.textMuted)

/** The widest time and "edited" in the app's font, in shares of their text size. */
const TIME_EM = 2.56
const EDITED_EM = { fa: 4.68, en: 2.76 }
const GAP = 4
const MARK = 14
const PICTURE_PADDING = 7
/** What the line takes beside its words where it stands on a picture. */
export const PICTURE_META_ROOM = 2 * PICTURE_PADDING + 6

/** Room that the line takes, for a text that leaves it free at its end. */
export function metaWidth(isEdited: boolean, isOwn: boolean, sizes: TextSizes): number {
  const edited = isEdited ? EDITED_EM[isFa() ? 'fa' : 'en'] * sizes.edited.fontSize : 0
  const words = (edited + TIME_EM * sizes.small.fontSize) * PixelRatio.getFontScale()
  return Math.ceil(words + (isEdited ? GAP : 0) + (isOwn ? GAP + MARK : 0))
}

function StatusMark({ status, color }: { status: SendStatus; color: string }) {
  switch (status) {
    case 'failed':
      return (
        <LightView style={styles.failed}>
          <Icon name="alert" size={MARK} color={colors.textHeading} />
        </LightView>
      )
    case 'sending':
      return <Icon name="clock" size={11} color={color} />
    case 'seen':
      return <Icon name="double-check" size={MARK} color={colors.accent} />
    case 'sent':
      return <Icon name="check" size={MARK} color={color} />
  }
}

interface BubbleMetaProps {
  createdAt: string
  isEdited: boolean
  /** Own messages tell how far they have come. */
  status: SendStatus | null
  sizes: TextSizes
  /** Stands on a picture. */
  onPicture?: boolean
  /** In the corner where a text that runs this way ends. */
  direction: Direction
}

/** Time, "edited" and, for the user's own messages, how far they have come. */
export function BubbleMeta({
  createdAt,
  isEdited,
  status,
  sizes,
  onPicture = false,
  direction,
}: BubbleMetaProps) {
  const [wasEdited] = useState(isEdited)
  const color = onPicture ? colors.textHeading : metaColor(status !== null)
  const edited = <LightText style={[styles.text, sizes.edited, { color }]}>{t('chat.edited')}</LightText>
  return (
    <LightView
      style={[styles.line, direction === 'rtl' ? styles.left : styles.right, onPicture && styles.onPicture]}
    >
      {isEdited && (wasEdited ? edited : <Moving entering={swapIn}>{edited}</Moving>)}
      <LightText style={[styles.text, sizes.small, { color }]}>{formatClock(createdAt)}</LightText>
      {status && (
        <ChangePop id={status}>
          <StatusMark status={status} color={color} />
        </ChangePop>
      )}
    </LightView>
  )
}

const styles = StyleSheet.create({
  line: { position: 'absolute', bottom: 6, flexDirection: 'row', alignItems: 'center', gap: GAP },
  left: { left: 12 },
  right: { right: 12 },
  text: { fontFamily: fonts.regular },
  // On a ground of its own: red on a coloured bubble is hard to see.
  failed: { borderRadius: MARK / 2, backgroundColor: colors.danger },
  onPicture: {
    height: 18,
    paddingHorizontal: PICTURE_PADDING,
    borderRadius: 9,
    backgroundColor: washes.onPicture,
  },
})
