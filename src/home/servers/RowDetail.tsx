import { memo, useEffect } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useCall, voiceChannelOf } from '@/calls/callStore'
import type { Server } from '@/core/protocol'
import { home } from '@/home/homeColors'
import { endAligned, panelRow, panelRtl, panelText } from '@/home/panelSides'
import { localDigits, t, tp } from '@/i18n/text'
import { ChannelGlyph } from '@/messaging/channels/ChannelGlyph'
import { ChannelNameText } from '@/messaging/channels/ChannelNameText'
import { useChannels } from '@/messaging/channels/channelsStore'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { refreshOverview, useServersHome } from './serversHomeStore'
import { type HomeVoiceChannel, type HomeVoicePerson, voiceChannelsFor, voiceRows } from './serverVoiceRules'
import { useOverviewFailed } from './useServerOverview'

interface RowDetailProps {
  server: Server
  onEnter: (server: Server) => void
  onJoinVoice: (server: Server, channel: HomeVoiceChannel, connect: boolean | null) => void
  joiningId: number | null
}

/** The voice channels of an opened row, and the way into the server. */
export function RowDetail({ server, onEnter, onJoinVoice, joiningId }: RowDetailProps) {
  const detail = useChannels((state) => state.details[server.id])
  const voice = useChannels((state) => state.voice)
  const entry = useServersHome((state) => state.overview?.[server.id])
  const callChannelId = useCall(voiceChannelOf)
  const { list, connect } = voiceChannelsFor(detail, entry, voice)
  const { shown, hidden } = voiceRows(list, callChannelId)
  useEffect(() => void refreshOverview(), [])

  return (
    <View style={styles.detail}>
      {list === null && <Waiting />}
      {list?.length === 0 && <Note text={t('srv.noVoiceChannels')} />}
      {shown.length > 0 && (
        <ScrollView
          nestedScrollEnabled
          keyboardShouldPersistTaps="handled"
          style={{ maxHeight: roomFor(shown) }}
          contentContainerStyle={styles.lines}
        >
          {shown.map((channel) => (
            <VoiceChannel
              key={channel.id}
              channel={channel}
              here={channel.id === callChannelId}
              allowed={connect !== false}
              joiningId={joiningId}
              onJoin={() => onJoinVoice(server, channel, connect)}
            />
          ))}
        </ScrollView>
      )}
      {hidden > 0 && (
        <Note text={shown.length ? tp('srv.voiceEmptyCount', hidden) : t('srv.nobodyInVoice')} />
      )}
      <PressScale
        accessibilityRole="button"
        onPress={() => onEnter(server)}
        style={[styles.enter, { flexDirection: panelRow() }]}
      >
        <View style={panelRtl() && styles.mirrored}>
          <Icon name="login" size={16} color={colors.textPrimary} />
        </View>
        <OneLine style={styles.enterText}>{t('srv.enterServer')}</OneLine>
      </PressScale>
    </View>
  )
}

const CHANNEL = 36
const PERSON = 30
const LINE_GAP = 6
const ROOM = 320

/**
 * The way into the server stays in sight, however many sit in voice. A list that goes on ends in the middle of a
 * line: nothing else shows that there is more.
 */
function roomFor(channels: HomeVoiceChannel[]): number | undefined {
  let height = 0
  for (const [i, { people }] of channels.entries()) {
    for (const line of [CHANNEL + (i > 0 ? LINE_GAP : 0), ...people.map(() => PERSON)]) {
      if (height + line > ROOM) return height + line - PERSON / 2
      height += line
    }
  }
  return undefined
}

const Note = ({ text }: { text: string }) => <Text style={[styles.note, panelText()]}>{text}</Text>

function Waiting() {
  const failed = useOverviewFailed()
  if (!failed) {
    return (
      <View style={[styles.waiting, { flexDirection: panelRow() }]}>
        <ActivityIndicator size="small" color={colors.accent} />
        <Note text={t('common.loading')} />
      </View>
    )
  }
  return (
    <View style={[styles.waiting, { flexDirection: panelRow() }]}>
      <View style={styles.grow}>
        <Note text={t('srv.loadFailed')} />
      </View>
      <PressScale accessibilityRole="button" onPress={() => void refreshOverview(0)} style={styles.retry}>
        <AppText style={styles.retryText}>{t('common.retry')}</AppText>
      </PressScale>
    </View>
  )
}

interface VoiceChannelProps {
  channel: HomeVoiceChannel
  /** The user's own call is this channel. */
  here: boolean
  /** The user may join voice in this server. */
  allowed: boolean
  joiningId: number | null
  onJoin: () => void
}

function VoiceChannel({ channel, here, allowed, joiningId, onJoin }: VoiceChannelProps) {
  const locked = !allowed && !here
  const joining = joiningId === channel.id
  const label = t(here ? 'srv.backToCall' : 'srv.join')
  const spoken = `${t(here ? 'srv.backToCall' : 'srv.joinVoice')}: ${channel.name}`
  const faded = locked || (joiningId !== null && !joining)
  return (
    <View>
      <View style={[styles.channel, { flexDirection: panelRow() }]}>
        <ChannelGlyph type="voice" color={colors.chName} size={16} locked={locked} />
        <ChannelNameText name={channel.name} emojiSize={15} style={styles.channelName} />
        {channel.people.length > 0 && (
          <View style={styles.headcount}>
            <Text allowFontScaling={false} style={styles.headcountText}>
              {localDigits(channel.people.length)}
            </Text>
          </View>
        )}
        <View style={styles.grow} />
        <PressScale
          accessibilityRole="button"
          accessibilityLabel={spoken}
          accessibilityHint={locked ? t('srv.noConnect') : undefined}
          disabled={joiningId !== null || locked}
          onPress={onJoin}
          style={[styles.join, { flexDirection: panelRow() }, here && styles.joinHere, faded && styles.faded]}
        >
          {joining && <ActivityIndicator size="small" color={here ? home.inkDark : home.ink} />}
          <OneLine style={[styles.joinText, here && { color: home.inkDark }]}>{label}</OneLine>
        </PressScale>
      </View>
      {channel.people.map((person) => (
        <PersonLine
          key={person.userId}
          userId={person.userId}
          name={person.name}
          avatar={person.avatar}
          muted={person.muted}
        />
      ))}
    </View>
  )
}

type PersonLineProps = Pick<HomeVoicePerson, 'userId' | 'name' | 'avatar' | 'muted'>

/** By its parts: the records are made anew with every change of anybody's voice. */
const PersonLine = memo(function PersonLine({ userId, name, avatar, muted }: PersonLineProps) {
  return (
    <View style={[styles.person, { flexDirection: panelRow() }, panelRtl() ? styles.inRight : styles.inLeft]}>
      <Avatar name={name} id={userId} uri={avatar} size={22} oneLetter textSize={10} />
      <OneLine style={[styles.personName, endAligned(name)]}>{name}</OneLine>
      {muted && (
        <View role="img" aria-label={t('srv.muted')}>
          <Icon name="mic-off" size={14} color={colors.textMuted} />
        </View>
      )}
    </View>
  )
})

const styles = StyleSheet.create({
  detail: { gap: 6, paddingHorizontal: 12, paddingBottom: 12, paddingTop: 2 },
  lines: { gap: LINE_GAP },
  grow: { flex: 1 },
  note: { ...textStyles.note, color: colors.textSecondary },
  waiting: { alignItems: 'center', gap: 10, minHeight: 34 },
  retry: {
    height: 30,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 15,
    backgroundColor: home.accentA(0.12),
  },
  retryText: { ...textStyles.note, fontFamily: fonts.semibold, color: home.ink },
  channel: { alignItems: 'center', gap: 8, minHeight: CHANNEL },
  channelName: { ...textStyles.body, fontFamily: fonts.medium, flexShrink: 1, color: colors.textPrimary },
  headcount: {
    minWidth: 20,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 5,
    borderRadius: 9,
    backgroundColor: whiteA(0.08),
  },
  headcountText: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.textSecondary, marginTop: 2 },
  join: {
    flexShrink: 0,
    alignItems: 'center',
    gap: 6,
    height: 30,
    paddingHorizontal: 14,
    borderRadius: 15,
    backgroundColor: home.accentA(0.12),
  },
  joinHere: { backgroundColor: home.ink },
  faded: { opacity: 0.55 },
  joinText: { ...textStyles.note, fontFamily: fonts.bold, color: home.ink },
  person: { alignItems: 'center', gap: 8, height: PERSON },
  inRight: { paddingRight: 25 },
  inLeft: { paddingLeft: 25 },
  personName: { ...textStyles.note, flexShrink: 1, color: colors.textSecondary },
  enter: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 40,
    marginTop: 4,
    borderRadius: 10,
    backgroundColor: whiteA(0.08),
  },
  enterText: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.textPrimary },
  mirrored: { transform: [{ scaleX: -1 }] },
})
