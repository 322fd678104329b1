import { router } from 'expo-router'
import { memo, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import type { CallChannel } from '@/calls/callState'
import { useCall, voiceChannelOf } from '@/calls/callStore'
import type { VoicePerson } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { ChannelNameText } from '@/messaging/channels/ChannelNameText'
import { useChannels } from '@/messaging/channels/channelsStore'
import { voiceName } from '@/messaging/channels/serverRecords'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { useOpenGates, useOpenScreen } from '@/ui/openGates'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useChannelVisit } from './useChannelVisit'

const NOBODY: VoicePerson[] = []

interface VoiceRoomProps {
  channelId: number
  name: string
  serverId: number
  canConnect: boolean
}

/** Who talks in a voice channel, and the way in and out. */
export function VoiceRoom({ channelId, name, serverId, canConnect }: VoiceRoomProps) {
  useChannelVisit(channelId, 'voice')
  const people = useChannels(({ voice }) => voice[channelId] ?? NOBODY)
  const [joining, join] = useJoining({ id: channelId, name, serverId })
  const isInside = useCall((state) => voiceChannelOf(state) === channelId)
  return (
    <View style={styles.room}>
      {/* However many there are, the way in stays in sight. */}
      <ScrollView style={styles.about} contentContainerStyle={styles.aboutContent}>
        <View style={styles.disc}>
          <Icon name="volume" size={36} color={colors.accent} />
        </View>
        <ChannelNameText name={name} emojiSize={20} style={styles.name} />
        <AppText style={styles.hint}>
          {people.length ? tp('channel.voicePeople', people.length) : t('channel.voiceHint')}
        </AppText>
        {people.length > 0 && (
          <View style={styles.people}>
            {people.map((person) => (
              <Person key={person.userId} person={person} />
            ))}
          </View>
        )}
      </ScrollView>
      {isInside ? (
        <InsideButtons />
      ) : (
        <BusyButton
          label={t('channel.voiceJoin')}
          busy={joining}
          disabled={!canConnect}
          onPress={join}
          style={[styles.button, styles.join]}
          labelStyle={styles.label}
        />
      )}
      {!isInside && !canConnect && (
        <AppText style={[styles.hint, styles.refusal]}>{t('srv.noConnect')}</AppText>
      )}
    </View>
  )
}

const Person = memo(function Person({ person }: { person: VoicePerson }) {
  const name = voiceName(person)
  return (
    <View style={styles.person} testID="room-person">
      <View>
        <Avatar name={name} id={person.userId} uri={person.avatar} />
        {person.muted && (
          <View style={styles.muted} role="img" aria-label={t('channel.personMuted')}>
            <Icon name="mic-off" size={10} color={colors.textHeading} />
          </View>
        )}
      </View>
      <OneLine style={[styles.personName, dirStyle(writtenDir(name))]}>{name}</OneLine>
    </View>
  )
})

/** True while the user is being let in. Then the call comes to the front, unless they have left the screen. */
function useJoining(channel: CallChannel): [joining: boolean, join: () => void] {
  const { run } = useOpenGates()
  const [joining, setJoining] = useState(false)
  const join = () =>
    void run(async (stillHere) => {
      setJoining(true)
      try {
        const isIn = await useCall.getState().joinChannel(channel)
        if (isIn && stillHere() && voiceChannelOf(useCall.getState()) === channel.id) router.push('/call')
      } finally {
        setJoining(false)
      }
    })
  return [joining, join]
}

function InsideButtons() {
  const openScreen = useOpenScreen()
  return (
    <View style={styles.inside}>
      <PressScale
        accessibilityRole="button"
        onPress={() => openScreen('/call')}
        style={[styles.button, styles.show]}
      >
        <AppText style={styles.label}>{t('channel.showCall')}</AppText>
      </PressScale>
      <PressScale
        accessibilityRole="button"
        onPress={() => useCall.getState().hangUp()}
        style={[styles.button, styles.leave]}
      >
        <Icon name="phone-off" size={16} color={colors.textHeading} />
        <AppText style={styles.label}>{t('channel.voiceLeave')}</AppText>
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  room: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14, paddingBottom: 32 },
  about: { flexGrow: 0, flexShrink: 1, alignSelf: 'stretch' },
  aboutContent: { alignItems: 'center', gap: 14, paddingHorizontal: 24, paddingTop: 32, paddingBottom: 4 },
  disc: {
    width: 80,
    height: 80,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 40,
    backgroundColor: colors.accentSoft,
  },
  name: { ...textStyles.title, color: colors.textHeading, textAlign: 'center' },
  hint: { ...textStyles.note, color: colors.textSecondary, textAlign: 'center' },
  refusal: { paddingHorizontal: 24 },
  people: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 12, maxWidth: 420 },
  person: { width: 64, alignItems: 'center', gap: 4 },
  personName: { ...textStyles.hint, maxWidth: 64, color: colors.textPrimary, textAlign: 'center' },
  muted: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: colors.danger,
  },
  button: {
    minWidth: 132,
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 18,
    borderRadius: 23,
  },
  join: { minWidth: 200 },
  inside: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 10 },
  show: { backgroundColor: colors.bgTertiary },
  leave: { backgroundColor: colors.danger },
  label: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.textHeading },
})
