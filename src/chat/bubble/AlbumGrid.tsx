import { useRef } from 'react'
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { t } from '@/i18n/text'
import { type MediaItem, openMediaFrom } from '@/media/openMediaFrom'
import type { Message } from '@/messaging/messages/records'
import { imageButton } from '@/platform/views/imageButton'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import { albumTiles, albumWidth, type TileRect } from './albumGridRules'
import { PlayDisc } from './BubbleMedia'

const TILE_RADIUS = 3

interface AlbumGridProps {
  album: Message[]
  withAvatar: boolean
  live: boolean
  onOpenMedia?: (item: MediaItem) => void
}

export function AlbumGrid({ album, withAvatar, live, onOpenMedia }: AlbumGridProps) {
  const width = albumWidth(useWindowDimensions().width, withAvatar)
  const { tiles, height } = albumTiles(album.length, width)
  return (
    <View style={{ width, height }}>
      {album.map((message, at) => {
        const rect = tiles[at]
        return (
          rect && (
            <AlbumTile
              key={message.clientId ?? message.id}
              message={message}
              rect={rect}
              onOpenMedia={live ? onOpenMedia : undefined}
            />
          )
        )
      })}
    </View>
  )
}

interface AlbumTileProps {
  message: Message
  rect: TileRect
  onOpenMedia?: (item: MediaItem) => void
}

function AlbumTile({ message, rect, onOpenMedia }: AlbumTileProps) {
  const view = useRef<View>(null)
  const uri = absoluteUrl(message.fileUrl)
  const picture = usePictureSource(message.fileUrl)
  const type = message.type === 'video' ? 'video' : 'image'
  const waits = message.sending || message.failed
  const open = () => {
    if (uri)
      void openMediaFrom(view.current, { uri, type, fileName: message.fileName }, onOpenMedia, TILE_RADIUS)
  }
  return (
    <Pressable
      disabled={!onOpenMedia || !uri}
      onPress={open}
      {...(type === 'image' ? imageButton : { accessibilityRole: 'button' })}
      accessibilityLabel={t(type === 'video' ? 'chat.video' : 'chat.photo')}
      style={[styles.tile, { left: rect.x, top: rect.y, width: rect.w, height: rect.h }]}
    >
      <View ref={view} collapsable={false} style={styles.shown}>
        {type === 'video' ? <PlayDisc size={36} /> : picture && <Picture {...picture} />}
      </View>
      {type === 'image' && waits && <View style={styles.veil} />}
      {message.sending && <ActivityIndicator color={colors.textHeading} style={styles.mark} />}
      {message.failed && (
        <View style={styles.mark}>
          <Icon name="alert" size={22} color={colors.danger} />
        </View>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  tile: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.bgPrimary,
  },
  shown: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: colors.bgPrimary, opacity: 0.45 },
  mark: { position: 'absolute' },
})
