import { Fragment, type ReactNode } from 'react'
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native'
import { bigEmojiCount, emojisOf, type EmojiSegment, splitEmojis } from '@/chat/texts/messageTextRules'
import { runStyle, type TextRun } from '@/chat/texts/textRun'
import type { MessageMeta } from '@/core/protocol'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { withoutPiles } from '@/core/textCut'
import { withCodesInOrder } from '@/i18n/direction'
import { LINK_END } from '@/i18n/linkEnd'
import { mentionSegments } from '@/messaging/messages/mentionRules'
import { serverEmojiPath } from '@/messaging/messages/reactionRules'
import { LightText, LineRoom } from '@/platform/views/lightViews'
import { linkProps } from '@/platform/views/linkProps'
import { Picture } from '@/platform/views/Picture'
import { colors } from '@/ui/theme'
import { openLink } from '@/web-pages/openLink'
import { MentionPill } from './MentionPill'

const LINK = new RegExp(`(https?://\\S+${LINK_END})`)
/** Links and server emoji; most texts have none. */
const SPECIAL = /https?:|<a?:/
const EMOJI_SIZE = 20
const BIG_EMOJI_SIZES = [48, 40, 34]

interface MessageTextProps {
  text: string
  meta?: MessageMeta | null
  isOwn: boolean
  myId?: number | null
  /** Links and mentions answer a tap. */
  live: boolean
  run: TextRun
  style: StyleProp<TextStyle>
  /** Left free behind the last word, in px. */
  endRoom?: number
}

interface PieceProps extends Pick<MessageTextProps, 'isOwn' | 'live'> {
  segments: EmojiSegment[]
  emojiSize: number
}

function EmojiImage({ id, name, size }: { id: string; name: string; size: number }) {
  const uri = absoluteUrl(serverEmojiPath(id))
  return (
    <View style={{ width: size, height: size }} accessible role="img" accessibilityLabel={`:${name}:`}>
      {uri && <Picture uri={uri} fit="contain" />}
    </View>
  )
}

/** Text without mentions, as parts of the line that it stands in. */
function piece({ segments, emojiSize, isOwn, live }: PieceProps): ReactNode[] {
  return segments.map((segment, at) => {
    if (segment.kind === 'emoji') {
      return <EmojiImage key={at} id={segment.id} name={segment.name} size={emojiSize} />
    }
    const words = withoutPiles(segment.text)
    const parts = words.split(LINK)
    if (parts.length === 1) return withCodesInOrder(words)
    return parts.map((part, index) =>
      index % 2 ? (
        <Text
          key={`${at}.${index}`}
          style={isOwn ? styles.ownLink : styles.link}
          accessibilityRole="link"
          {...(live && linkProps(part, () => openLink(part)))}
        >
          {part}
        </Text>
      ) : (
        withCodesInOrder(part)
      ),
    )
  })
}

/** The words of a message, with its mentions, links and server emoji flowing in the line. */
export function MessageText({ text, meta, isOwn, myId, live, run, style, endRoom = 0 }: MessageTextProps) {
  const directed = [style, runStyle(run)]
  if (!meta && !SPECIAL.test(text)) {
    return (
      <LightText style={directed}>
        {withCodesInOrder(withoutPiles(text))}
        {run.mark}
        {endRoom > 0 && <LineRoom width={endRoom} />}
      </LightText>
    )
  }
  const emojis = emojisOf(meta)
  const whole = splitEmojis(text, emojis)
  const emojiSize = BIG_EMOJI_SIZES[bigEmojiCount(whole) - 1] ?? EMOJI_SIZE
  const mentions = meta?.mentions ? mentionSegments(text, meta) : []
  const props = { emojiSize, isOwn, live }

  return (
    <Text style={directed}>
      {mentions.some((segment) => segment.mention)
        ? mentions.map(({ text: raw, mention }, at) =>
            mention ? (
              <MentionPill key={at} mention={mention} raw={raw} isOwn={isOwn} myId={myId} live={live} />
            ) : (
              <Fragment key={at}>{piece({ ...props, segments: splitEmojis(raw, emojis) })}</Fragment>
            ),
          )
        : piece({ ...props, segments: whole })}
      {run.mark}
      {endRoom > 0 && <LineRoom width={endRoom} />}
    </Text>
  )
}

const styles = StyleSheet.create({
  link: { color: colors.link, textDecorationLine: 'underline' },
  ownLink: { color: colors.linkMine, textDecorationLine: 'underline' },
})
