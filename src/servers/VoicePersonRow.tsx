import { memo, useEffect, useState } from 'react'
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useCall, voiceChannelOf } from '@/calls/callStore'
import { useSpeaks } from '@/calls/useSpeaks'
import type { Channel, VoicePerson } from '@/core/protocol'
import { writtenDir } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { voiceName } from '@/messaging/channels/serverRecords'
import { useChat } from '@/messaging/chats/chatStore'
import { TransitionView } from '@/platform/views/TransitionView'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { duration } from '@/ui/motion/motion'
import { threshold } from '@/ui/motion/motionRules'
import { transition } from '@/ui/motion/transition'
import { onRightClick } from '@/ui/rightClick'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import type { PersonRow } from './channelListRules'

interface VoicePersonRowProps {
  person: VoicePerson
  channel: Channel
  change?: PersonRow['change']
  onLongPress: (person: VoicePerson, channel: Channel, event: GestureResponderEvent) => void
}

/** Somebody in a voice channel. */
export const VoicePersonRow = memo(function VoicePersonRow(props: VoicePersonRowProps) {
  const { person, channel, change, onLongPress } = props
  const isMe = useChat(({ user }) => user?.id === person.userId)
  const isMyCall = useCall((state) => voiceChannelOf(state) === channel.id)
  const speaking = useSpeaks(person.userId, isMe) && isMyCall
  const shown = useFadeIn(change === 'coming') && change !== 'leaving'
  const name = voiceName(person)
  const openMenu = (event: GestureResponderEvent) => onLongPress(person, channel, event)
  return (
    <TransitionView
      style={[styles.place, shown ? FADE.in : FADE.out, { opacity: Number(shown) }]}
      {...onRightClick(openMenu)}
    >
      <Pressable
        testID="voice-person"
        accessibilityRole="button"
        accessibilityLabel={name}
        delayLongPress={threshold.longPressMs}
        onLongPress={openMenu}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <View>
          {speaking && <View style={styles.ring} testID="speaking" />}
          <Avatar name={name} id={person.userId} uri={person.avatar} size={24} oneLetter textSize={11} />
        </View>
        <OneLine style={[styles.name, speaking && styles.speaking, textAt('left', writtenDir(name))]}>
          {name}
        </OneLine>
        <StateIcon person={person} />
      </Pressable>
    </TransitionView>
  )
})

const FADE = { in: transition('opacity', duration.short), out: transition('opacity', duration.fast) }

/** False for the first drawing of one who comes. */
function useFadeIn(coming: boolean): boolean {
  const [shown, setShown] = useState(!coming)
  useEffect(() => setShown(true), [])
  return shown
}

interface PersonState {
  icon: IconName
  label: TextKey
  /** A moderator's lock, which the person cannot lift. */
  locked: boolean
}

function stateOf({ muted, deafened, sm, sd }: VoicePerson): PersonState | null {
  const locked = sm || sd
  if (deafened || sd) {
    return {
      icon: 'headset-off',
      label: sd ? 'mod.personServerDeafened' : 'channel.personDeafened',
      locked,
    }
  }
  if (!muted && !sm) return null
  return { icon: 'mic-off', label: sm ? 'mod.personServerMuted' : 'channel.personMuted', locked }
}

function StateIcon({ person }: { person: VoicePerson }) {
  const state = stateOf(person)
  if (!state) return null
  return (
    <View role="img" aria-label={t(state.label)}>
      <Icon name={state.icon} size={16} color={state.locked ? colors.danger : colors.chName} />
    </View>
  )
}

const styles = StyleSheet.create({
  place: { height: 35, paddingLeft: 38, paddingRight: 8 },
  row: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 9,
    paddingHorizontal: 8,
    borderRadius: 6,
    outlineOffset: -2,
    userSelect: 'none',
  },
  pressed: { backgroundColor: colors.chHover },
  ring: {
    position: 'absolute',
    top: -4,
    left: -4,
    right: -4,
    bottom: -4,
    borderRadius: 16,
    borderWidth: 2,
    borderColor: colors.accent,
  },
  name: { ...textStyles.body, fontFamily: fonts.medium, flex: 1, minWidth: 0, color: colors.chName },
  speaking: { color: colors.textPrimary },
})
