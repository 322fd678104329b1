import { StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import type { CallParticipant } from '@/core/protocol'
import { entering, exiting, rowLayout } from '@/ui/motion/layoutMotion'
import { easing } from '@/ui/motion/motion'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { colors } from '@/ui/theme'

const SHOWN = 3
const SIZE = 28
const OVERLAP = 10

const faceIn = entering({
  scale: { from: 0, to: 1, run: { damping: 16, stiffness: 320, mass: 1 } },
})
const faceOut = exiting({ scale: { from: 1, to: 0, run: { duration: 160, easing: easing.accel } } })

/** The first people of a call, each a little under the one before. */
export function CallFaces({ people }: { people: CallParticipant[] }) {
  return (
    <View style={styles.faces}>
      <MotionScope>
        {people.slice(0, SHOWN).map(({ userId, name, avatar }, place) => (
          <Moving
            key={userId}
            entering={faceIn}
            exiting={faceOut}
            layout={rowLayout}
            style={[styles.face, place > 0 && styles.under, { zIndex: SHOWN - place }]}
          >
            <Avatar name={name} id={userId} uri={avatar} size={SIZE} />
          </Moving>
        ))}
      </MotionScope>
    </View>
  )
}

const styles = StyleSheet.create({
  faces: { flexDirection: 'row' },
  face: { borderRadius: SIZE, borderWidth: 2, borderColor: colors.bgSecondary },
  under: { marginLeft: -OVERLAP },
})
