import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useCallPrefs } from '@/calls/callPrefs'
import { VOLUME } from '@/calls/callPrefsRules'
import { useCall } from '@/calls/callStore'
import { watchStream } from '@/calls/video/callVideo'
import { useVideoFrames } from '@/calls/video/videoFrames'
import { useName } from '@/core/displayNames'
import type { CallParticipant } from '@/core/protocol'
import { isolate, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { pokeTargetOf } from '@/messaging/people/pokeRules'
import { Toggle } from '@/ui/fields/Toggle'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { Sheet, SheetItem, type SheetItemProps } from '@/ui/layers/Sheet'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { PokeDialog } from './PokeDialog'
import { VolumeRow } from './VolumeRow'

/** All rows need a window this high, or they scroll: as on a phone that lies on its side. */
const LOW = 520
const ROOM_ABOVE = 60

interface ParticipantSheetProps {
  /** null while the sheet is closed. */
  person: CallParticipant | null
  onClose: () => void
}

/** What the user can do about one person of the call. */
export function ParticipantSheet({ person, onClose }: ParticipantSheetProps) {
  const { height } = useWindowDimensions()
  const isLow = height < LOW
  const chosen = useRef<CallParticipant | null>(null)
  const [poked, setPoked] = useState<CallParticipant | null>(null)
  // Asked here, they stay as they are while the sheet leaves.
  const myId = useChat(({ user }) => user?.id)
  const canPoke = useCall((state) => pokeTargetOf(state, person?.userId, myId) !== null)
  const isWatched = useVideoFrames(({ watched }) => person !== null && watched.includes(person.userId))
  const poke = () => {
    chosen.current = person
    onClose()
  }
  // One window after the other: the dialog comes once the sheet has gone.
  const closed = () => {
    setPoked(chosen.current)
    chosen.current = null
  }
  return (
    <>
      <Sheet visible={person !== null} dragToClose={!isLow} onClose={onClose} onClosed={closed}>
        {person && (
          <ScrollView scrollEnabled={isLow} style={{ maxHeight: height - ROOM_ABOVE }}>
            <PersonSettings
              person={person}
              isWatched={isWatched}
              canPoke={canPoke}
              onClose={onClose}
              onPoke={poke}
            />
          </ScrollView>
        )}
      </Sheet>
      <PokeDialog person={poked} onClose={() => setPoked(null)} />
    </>
  )
}

interface PersonSettingsProps {
  person: CallParticipant
  isWatched: boolean
  canPoke: boolean
  onClose: () => void
  onPoke: () => void
}

function PersonSettings({ person, isWatched, canPoke, onClose, onPoke }: PersonSettingsProps) {
  const { userId, avatar } = person
  const name = useName(userId, person.name)
  const volume = useCallPrefs(({ volumes }) => volumes[userId] ?? VOLUME.normal)
  const setVolume = (percent: number) => useCallPrefs.getState().setVolume(userId, percent)
  const stopWatching = () => {
    watchStream(userId, false)
    onClose()
  }
  return (
    <View aria-label={t('call.userOptions', { name: isolate(name) })} style={styles.content}>
      <View style={styles.head}>
        <Avatar name={name} id={userId} userId={userId} uri={avatar} size={40} />
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
      </View>
      <VolumeRow userId={userId} volume={volume} />
      {volume === VOLUME.min ? (
        <PersonRow icon="volume" label={t('call.unmutePeer')} onPress={() => setVolume(VOLUME.normal)} />
      ) : (
        <PersonRow icon="mute" label={t('call.mutePeer')} onPress={() => setVolume(VOLUME.min)} />
      )}
      <SoundboardRow userId={userId} />
      {isWatched && (
        <PersonRow icon="screen-share-off" label={t('call.stopWatching')} onPress={stopWatching} />
      )}
      {volume !== VOLUME.normal && (
        <PersonRow icon="retry" label={t('call.resetVolume')} onPress={() => setVolume(VOLUME.normal)} />
      )}
      {canPoke && <PersonRow icon="pointer" label={t('poke.action')} onPress={onPoke} />}
    </View>
  )
}

function SoundboardRow({ userId }: { userId: number }) {
  const isMuted = useCallPrefs(({ sbMuted }) => sbMuted[userId] === true)
  return (
    <PersonRow
      icon="sparkles"
      label={t('soundboard.muteTheirs')}
      checked={isMuted}
      trailing={<Toggle on={isMuted} />}
      onPress={() => useCallPrefs.getState().setSoundboardMuted(userId, !isMuted)}
    />
  )
}

const PersonRow = ({ icon, ...rest }: SheetItemProps & { icon: IconName }) => (
  <SheetItem {...rest} icon={<Icon name={icon} size={20} color={colors.textSecondary} />} />
)

const styles = StyleSheet.create({
  content: { paddingBottom: 6 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 12, paddingBottom: 14 },
  name: { ...textStyles.title, flex: 1, color: colors.textHeading },
})
