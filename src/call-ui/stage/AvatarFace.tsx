import { StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import type { CallParticipant } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { OneLine } from '@/ui/text/OneLine'
import { colors, textStyles } from '@/ui/theme'
import { SpeakingRing } from './SpeakingRing'

const AROUND = 14

interface AvatarFaceProps {
  person: CallParticipant
  size: number
  speaking: boolean
  /** Alone on the stage: the name stands under the face, and the ring around it. */
  named: boolean
}

export function AvatarFace({ person: { userId, name, avatar }, size, speaking, named }: AvatarFaceProps) {
  const box = size + AROUND
  return (
    <View style={styles.face}>
      <View style={[styles.face, { width: box, height: box }]}>
        <Avatar name={name} id={userId} userId={userId} uri={avatar} size={size} />
        {named && <SpeakingRing circle on={speaking} radius={box / 2} />}
      </View>
      {named && <OneLine style={[styles.name, dirStyle(writtenDir(name))]}>{name}</OneLine>}
    </View>
  )
}

const styles = StyleSheet.create({
  face: { alignItems: 'center', justifyContent: 'center' },
  name: {
    ...textStyles.display,
    maxWidth: 280,
    marginTop: 14,
    color: colors.textHeading,
    textAlign: 'center',
  },
})
