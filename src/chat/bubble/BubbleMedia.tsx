import { useRef } from 'react'
import { ActivityIndicator, Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { formatFileSize } from '@/i18n/format'
import { t } from '@/i18n/text'
import { openFile, useSaveProgress } from '@/media/files/saving'
import { MusicMessage } from '@/media/MusicMessage'
import { type MediaItem, openMediaFrom } from '@/media/openMediaFrom'
import { audioKindOf } from '@/media/trackRules'
import { VoiceMessage } from '@/media/VoiceMessage'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import type { Message } from '@/messaging/messages/records'
import { safeFileName } from '@/platform/media/safeFileName'
import { imageButton } from '@/platform/views/imageButton'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { colors, fonts, textStyles, washes, whiteA } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import { albumWidth } from './albumGridRules'
import { PICTURE_META_ROOM } from './BubbleMeta'
import type { TextSizes } from './chatSized'

/** Around a sound in its bubble, less the frame that pictures have. */
const SOUND_PADDING = 14

interface MediaProps {
  m: Message
  isOwn: boolean
  sizes: TextSizes
  live: boolean
  withAvatar: boolean
  /** What the time takes of the last line, in px. */
  endRoom: number
  onOpenMedia?: (item: MediaItem) => void
}

/** The picture, video, sound or file of a message; nothing without its address. */
export function BubbleMedia({ m, isOwn, sizes, live, withAvatar, endRoom, onOpenMedia }: MediaProps) {
  const uri = absoluteUrl(m.fileUrl)
  if (!uri) return null
  if (m.type === 'image' || m.type === 'video') {
    return <PictureOrVideo m={m} uri={uri} live={live} endRoom={endRoom} onOpenMedia={onOpenMedia} />
  }
  const audio = audioKindOf(m)
  if (audio === 'voice') return <VoiceNote m={m} isOwn={isOwn} withAvatar={withAvatar} />
  if (audio === 'music') return <MusicMessage message={m} isOwn={isOwn} endRoom={endRoom} />
  return m.type === 'file' ? <FileAttachment m={m} isOwn={isOwn} sizes={sizes} live={live} /> : null
}

function VoiceNote({ m, isOwn, withAvatar }: Pick<MediaProps, 'm' | 'isOwn' | 'withAvatar'>) {
  const room = albumWidth(useWindowDimensions().width, withAvatar) - SOUND_PADDING
  return <VoiceMessage message={m} isOwn={isOwn} room={room} />
}

export function PlayDisc({ size }: { size: number }) {
  return (
    <View style={[styles.play, { width: size, height: size, borderRadius: size / 2 }]}>
      <Icon name="play" size={size / 2} color={colors.textHeading} filled />
    </View>
  )
}

function PictureOrVideo({
  m,
  uri,
  live,
  endRoom,
  onOpenMedia,
}: Pick<MediaProps, 'm' | 'live' | 'endRoom' | 'onOpenMedia'> & { uri: string }) {
  const view = useRef<View>(null)
  const picture = usePictureSource(m.fileUrl)
  const isVideo = m.type === 'video'
  const type = isVideo ? 'video' : 'image'
  return (
    <Pressable
      disabled={!live || !onOpenMedia}
      onPress={() => void openMediaFrom(view.current, { uri, type, fileName: m.fileName }, onOpenMedia)}
      {...imageButton}
      accessibilityLabel={t(isVideo ? 'chat.video' : 'chat.photo')}
      style={({ pressed }) => [isVideo ? styles.video : styles.photo, pressed && styles.pressed]}
    >
      {/* While it flies to the viewer, its ground stays here. */}
      <View ref={live ? view : undefined} collapsable={false} style={styles.shown}>
        {isVideo ? (
          <>
            <PlayDisc size={48} />
            <Text
              numberOfLines={1}
              style={[styles.videoName, { right: 10 + (endRoom && endRoom + PICTURE_META_ROOM) }]}
            >
              {m.fileName}
            </Text>
          </>
        ) : (
          picture && <Picture {...picture} />
        )}
      </View>
    </Pressable>
  )
}

const isOnScreen = ({ conversationId, channelId }: Message): boolean =>
  channelId
    ? useChannels.getState().activeChannelId === channelId
    : useChat.getState().activeConversationId === conversationId

function FileAttachment({ m, isOwn, sizes, live }: Pick<MediaProps, 'm' | 'isOwn' | 'sizes' | 'live'>) {
  const color = isOwn ? colors.bubbleMineText : colors.textPrimary
  const muted = isOwn ? whiteA(0.6) : colors.textMuted
  const saved = useSaveProgress(m.fileUrl)
  const sizeOrProgress =
    saved === undefined
      ? m.fileSize && formatFileSize(m.fileSize)
      : t('chat.percent', { n: Math.round(saved * 100) })
  return (
    <Pressable
      disabled={!live}
      accessibilityRole="button"
      onPress={() => void openFile(m, () => isOnScreen(m))}
      style={({ pressed }) => [styles.file, isOwn && styles.ownFile, pressed && styles.pressed]}
    >
      <Icon name="attach" size={18} color={color} />
      <View style={styles.fileWords}>
        <Text numberOfLines={1} ellipsizeMode="middle" style={[styles.fileName, sizes.fileName, { color }]}>
          {m.fileName ? safeFileName(m.fileName, 'file') : t('chat.file')}
        </Text>
        {!!sizeOrProgress && (
          <Text style={[styles.fileSize, sizes.small, { color: muted }]}>{sizeOrProgress}</Text>
        )}
      </View>
      {saved === undefined ? (
        <Icon name="download" size={16} color={muted} />
      ) : (
        <ActivityIndicator size={16} color={muted} />
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.82 },
  photo: { aspectRatio: 1, backgroundColor: colors.bgTertiary },
  video: { height: 150, backgroundColor: colors.bgPrimary },
  shown: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  videoName: {
    ...textStyles.tiny,
    fontFamily: fonts.regular,
    position: 'absolute',
    left: 10,
    bottom: 8,
    color: colors.textSecondary,
  },
  play: { alignItems: 'center', justifyContent: 'center', backgroundColor: washes.onPicture },
  file: {
    minWidth: 190,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 10,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 10,
    backgroundColor: colors.bgTertiary,
  },
  ownFile: { borderColor: 'transparent', backgroundColor: whiteA(0.12) },
  fileWords: { flex: 1 },
  fileName: { fontFamily: fonts.medium, textAlign: 'left' },
  fileSize: { fontFamily: fonts.regular, textAlign: 'left' },
})
