import type { ReactNode } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { BotBody, BotHeader } from '@/bots/BotBody'
import { botHidesText, hasBotParts } from '@/bots/botMessageRules'
import { ChangeFade } from '@/chat/ChangeFade'
import { albumCaptionRow, albumStatus } from '@/chat/texts/albumRules'
import { mediaCaption } from '@/chat/texts/messageTextRules'
import { messageRun } from '@/chat/texts/textRun'
import { t } from '@/i18n/text'
import type { MediaItem } from '@/media/openMediaFrom'
import { audioKindOf } from '@/media/trackRules'
import type { Message } from '@/messaging/messages/records'
import { colors, fonts } from '@/ui/theme'
import { AlbumGrid } from './AlbumGrid'
import { albumWidth } from './albumGridRules'
import { BubbleMedia } from './BubbleMedia'
import { BubbleMeta, metaWidth, sendStatus } from './BubbleMeta'
import { BubbleQuote, ForwardedFrom } from './BubbleQuote'
import { useTextSizes } from './chatSized'
import { MessageText } from './MessageText'

export interface BubbleContentProps {
  m: Message
  isOwn: boolean
  replied?: Message | null
  contentIsCaption?: boolean
  onOpenMedia?: (item: MediaItem) => void
  onJumpTo?: (messageId: number) => void
  /** The copy that the actions menu lifts: nothing in it answers. */
  clone?: boolean
  album?: Message[]
  withAvatar?: boolean
  myId?: number | null
}

type Words = Pick<BubbleContentProps, 'm' | 'contentIsCaption'> & { tiles: Message[] | null }

function wordsOf({ m, tiles, contentIsCaption = false }: Words) {
  if (m.isDeleted) return { text: `🗑 ${t('chat.deleted')}`, meta: null }
  if (botHidesText(m)) return { text: '', meta: null }
  const caption = tiles && albumCaptionRow(tiles)
  if (tiles) return { text: caption?.content ?? '', meta: caption?.meta }
  return { text: m.type === 'text' ? m.content : mediaCaption(m, contentIsCaption), meta: m.meta }
}

const pictureFrame = (isOwn: boolean, hasText: boolean) => [
  styles.picture,
  !hasText && (isOwn ? styles.ownTail : styles.otherTail),
]

interface PictureColumnProps {
  isPicture: boolean
  tiles: Message[] | null
  withAvatar: boolean
  children: ReactNode
}

/** As wide as its picture: longer words break below it. */
function PictureColumn({ isPicture, tiles, withAvatar, children }: PictureColumnProps) {
  const room = albumWidth(useWindowDimensions().width, withAvatar)
  const width = tiles ? room : Math.min(PICTURE_WIDTH, room)
  return <View style={isPicture && { width: width + 2 * FRAME }}>{children}</View>
}

export function BubbleContent(props: BubbleContentProps) {
  const { m, isOwn, replied, album, clone = false, withAvatar = false, myId, onOpenMedia, onJumpTo } = props
  const sizes = useTextSizes()
  const live = !clone
  const tiles = album && album.length > 1 && !m.isDeleted ? album : null
  const { text, meta } = wordsOf({ ...props, tiles })
  const run = messageRun(text, meta)
  const hasMedia = !m.isDeleted && (tiles !== null || (m.type !== 'text' && !!m.fileUrl))
  const isPicture = hasMedia && (tiles !== null || m.type === 'image' || m.type === 'video')
  const isEdited = m.isEdited && !m.isDeleted
  const status = isOwn ? sendStatus(tiles ? albumStatus(tiles) : m) : null
  const metaRoom = metaWidth(isEdited, isOwn, sizes)
  const hasCards = !m.isDeleted && hasBotParts(m)

  const body = (
    <>
      {!m.isDeleted && Boolean(m.meta?.interaction) && <BotHeader m={m} />}
      {hasMedia && (
        <View
          style={isPicture ? pictureFrame(isOwn, text !== '') : audioKindOf(m) ? styles.audio : styles.file}
        >
          {tiles ? (
            <AlbumGrid album={tiles} withAvatar={withAvatar} live={live} onOpenMedia={onOpenMedia} />
          ) : (
            <BubbleMedia
              m={m}
              isOwn={isOwn}
              sizes={sizes}
              live={live}
              withAvatar={withAvatar}
              endRoom={text === '' ? metaRoom : 0}
              onOpenMedia={onOpenMedia}
            />
          )}
        </View>
      )}
      {text !== '' && (
        <ChangeFade id={text}>
          <MessageText
            text={text}
            meta={meta}
            isOwn={isOwn}
            myId={myId}
            live={live}
            run={run}
            endRoom={hasCards ? 0 : metaRoom + TEXT_GAP}
            style={[styles.text, sizes.text, isOwn && styles.ownText, m.isDeleted && sizes.deleted]}
          />
        </ChangeFade>
      )}
      {hasCards && <BotBody m={m} live={live} withAvatar={withAvatar} onOpenMedia={onOpenMedia} />}
    </>
  )
  const parts = (
    <>
      {!m.isDeleted && m.forwardedFromName && (
        <View style={styles.above}>
          <ForwardedFrom name={m.forwardedFromName} isOwn={isOwn} sizes={sizes} />
        </View>
      )}
      {replied && (
        <View style={styles.quote}>
          <BubbleQuote replied={replied} isOwn={isOwn} sizes={sizes} onJumpTo={live ? onJumpTo : undefined} />
        </View>
      )}
      {m.type === 'text' ? body : <ChangeFade id={`${m.isDeleted}`}>{body}</ChangeFade>}
      <BubbleMeta
        createdAt={m.createdAt}
        isEdited={isEdited}
        status={status}
        sizes={sizes}
        onPicture={isPicture && text === ''}
        direction={hasCards ? 'ltr' : run.last}
      />
    </>
  )
  if (m.type === 'text') return parts
  return (
    <PictureColumn isPicture={isPicture} tiles={tiles} withAvatar={withAvatar}>
      {parts}
    </PictureColumn>
  )
}

const TEXT_GAP = 8
/** Of the bubble around a picture, in px. */
const FRAME = 3
const PICTURE_WIDTH = 230
/** In a wide window longer lines would be hard to read on. */
const TEXT_WIDTH = 560

const styles = StyleSheet.create({
  above: { paddingTop: 6, paddingHorizontal: 12 },
  quote: { paddingTop: 6, paddingHorizontal: 8 },
  picture: { margin: FRAME, borderRadius: 11, overflow: 'hidden' },
  ownTail: { borderBottomRightRadius: 2 },
  otherTail: { borderBottomLeftRadius: 2 },
  audio: { padding: 8, paddingRight: 12 },
  file: { paddingTop: 8, paddingBottom: 22, paddingHorizontal: 8 },
  text: {
    maxWidth: TEXT_WIDTH,
    paddingVertical: 6,
    paddingHorizontal: 12,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
  },
  ownText: { color: colors.bubbleMineText },
})
