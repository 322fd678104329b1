import { router, usePathname } from 'expo-router'
import { type ReactNode, useEffect } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated'
import { useShallow } from 'zustand/react/shallow'
import { Avatar } from '@/avatars/Avatar'
import { serviceNow } from '@/core/serviceTime'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { formatClock, formatDateSeparator } from '@/i18n/format'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { Icon } from '@/ui/Icon'
import { Sheet } from '@/ui/layers/Sheet'
import { spring } from '@/ui/motion/motion'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { PlayerControls } from './PlayerControls'
import { chatRouteOf } from './playerQueue'
import { usePlayer } from './playerStore'
import { queuePosition } from './queueRules'
import { SeekBar } from './SeekBar'
import { useAudioMeta } from './tags/audioMeta'
import { type Track, trackLabels } from './trackRules'

const ART = 84

/** What plays now, with all that can be done about it. */
export function PlayerSheet() {
  const track = usePlayer((state) => state.track)
  const open = usePlayer((state) => state.sheetOpen)
  const path = usePathname()
  // It stands outside of the screens: whoever touches a notice must see the chat.
  useEffect(() => usePlayer.getState().closeSheet(), [path])
  return (
    <Sheet visible={open && track !== null} onClose={usePlayer.getState().closeSheet}>
      {track && <Details track={track} />}
    </Sheet>
  )
}

function Details({ track }: { track: Track }) {
  const place = usePlayer(useShallow((state) => queuePosition(state.queue, track.key)))
  return (
    <View testID="player-sheet" style={styles.details}>
      <Head track={track} />
      <Progress />
      <PlayerControls place={place} />
      <View style={styles.footer}>
        <AppText style={styles.place}>{place && place.total > 1 ? t('player.position', place) : ''}</AppText>
        <ToChat origin={track.origin} />
      </View>
    </View>
  )
}

function Head({ track }: { track: Track }) {
  const tags = useAudioMeta((state) => state.tags[track.url])
  const { title, artist } = trackLabels(track, tags)
  const { kind, senderId, senderName, senderAvatar, createdAt } = track
  const sentAt = `${formatDateSeparator(createdAt, serviceNow())} ${formatClock(createdAt)}`
  return (
    <View style={styles.head}>
      <Breathing>
        {kind === 'voice' ? (
          <Avatar name={senderName} id={senderId} uri={senderAvatar} size={ART} />
        ) : (
          <View style={styles.art}>
            <Icon name="music" size={38} color={colors.accent} />
          </View>
        )}
      </Breathing>
      <Text numberOfLines={2} style={[styles.title, dirStyle(writtenDir(title))]}>
        {title}
      </Text>
      {artist !== '' && <OneLine style={[styles.artist, dirStyle(writtenDir(artist))]}>{artist}</OneLine>}
      <OneLine style={[styles.sent, dirStyle(langDir())]}>
        {[senderName, sentAt].filter(Boolean).join(' · ')}
      </OneLine>
    </View>
  )
}

/** Stands a little smaller while paused. */
function Breathing({ children }: { children: ReactNode }) {
  const playing = usePlayer((state) => state.playing)
  const scale = useSharedValue(playing ? 1 : 0.92)
  useEffect(() => scale.set(withSpring(playing ? 1 : 0.92, spring.soft)), [playing, scale])
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }))
  return <Animated.View style={style}>{children}</Animated.View>
}

function Progress() {
  const position = usePlayer((state) => state.position)
  const duration = usePlayer((state) => state.duration)
  const playing = usePlayer((state) => state.playing)
  const rate = usePlayer((state) => state.rate)
  return (
    <SeekBar
      position={position}
      duration={duration}
      playing={playing}
      rate={rate}
      onSeek={usePlayer.getState().seek}
    />
  )
}

function ToChat({ origin }: { origin: string }) {
  const path = usePathname()
  const originServer = usePlayer((state) => state.originServer)
  const details = useChannels((state) => state.details)
  const route = chatRouteOf(origin, originServer, details)
  if (!route) return null
  const id = String(route.id)
  const go = () => {
    usePlayer.getState().closeSheet()
    if (path === `/${route.kind === 'conv' ? 'chat' : 'channel'}/${id}`) return
    if (route.kind === 'conv') router.push({ pathname: '/chat/[id]', params: { id } })
    else router.push({ pathname: '/channel/[id]', params: { id, serverId: String(route.serverId) } })
  }
  return (
    <PressScale scaleTo={0.95} hitSlop={6} accessibilityRole="button" onPress={go} style={styles.toChat}>
      <Icon name="chat" size={14} color={colors.accent} />
      <AppText style={styles.toChatText}>{t('player.goToChat')}</AppText>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  details: { paddingHorizontal: 14, paddingBottom: 6, gap: 14 },
  head: { alignItems: 'center', paddingTop: 8, gap: 4 },
  art: {
    width: ART,
    height: ART,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: colors.accentSoft,
  },
  title: { ...textStyles.heading, marginTop: 8, color: colors.textHeading, textAlign: 'center' },
  artist: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  sent: { ...textStyles.tiny, fontFamily: fonts.regular, color: colors.textMuted },
  footer: { minHeight: 28, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  place: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textMuted },
  toChat: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    borderRadius: 14,
    backgroundColor: colors.accentSoft,
  },
  toChatText: { ...textStyles.hint, fontFamily: fonts.semibold, color: colors.accent },
})
