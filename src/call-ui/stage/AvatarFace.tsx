import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { Avatar } from '@/avatars/Avatar'
import type { CallParticipant } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { OneLine } from '@/ui/text/OneLine'
import { colors, textStyles } from '@/ui/theme'
import { MOVE } from './layerMotion'
import { SpeakingRing } from './SpeakingRing'

const AROUND = 14
/** The largest in a tile. Faces are drawn so, and shrunk, for they grow with their tiles. */
const WHOLE = 88

interface AvatarFaceProps {
  person: CallParticipant
  size: number
  speaking: boolean
  /** Alone on the stage: the name stands under the face, and the ring around it. */
  named: boolean
}

export function AvatarFace({ person: { userId, name, avatar }, size, speaking, named }: AvatarFaceProps) {
  const whole = Math.max(size, WHOLE)
  const box = whole + AROUND
  const share = useSharedValue(size / whole)
  useEffect(() => {
    share.set(withTiming(size / whole, MOVE))
  }, [size, whole, share])
  const growth = useAnimatedStyle(() => ({ transform: [{ scale: share.get() }] }))
  return (
    <View style={styles.face}>
      <Animated.View style={[styles.face, { width: box, height: box }, growth]}>
        <Avatar name={name} id={userId} userId={userId} uri={avatar} size={whole} />
        {named && <SpeakingRing circle on={speaking} radius={box / 2} />}
      </Animated.View>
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
