import { StyleSheet, View } from 'react-native'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'

const SIZE = 28

/** The picture of a bot or app, where its commands stand. */
export function BotFace({ avatar }: { avatar: string | null }) {
  const picture = usePictureSource(avatar)
  return (
    <View style={styles.face}>
      <Icon name="terminal" size={16} color={colors.textMuted} />
      {picture && <Picture {...picture} />}
    </View>
  )
}

const styles = StyleSheet.create({
  face: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: colors.bgTertiary,
  },
})
