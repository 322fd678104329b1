import { StyleSheet, Text, View } from 'react-native'
import { nameHash } from '@/home/nameHash'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { avatarGradients, colors, fonts, whiteA } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'

interface ServerDotProps {
  server: { name: string; icon: string | null }
  size?: number
}

/** A server's picture, or the first letter of its name. */
export function ServerDot({ server: { name, icon }, size = 40 }: ServerDotProps) {
  const picture = usePictureSource(icon)
  const circle = { width: size, height: size, borderRadius: size / 2 }
  if (picture) {
    return (
      <View style={[styles.picture, circle]}>
        <Picture key={picture.uri} {...picture} radius={size / 2} />
      </View>
    )
  }
  const [from, to] = avatarGradients[nameHash(name) % avatarGradients.length] ?? avatarGradients[0]
  const letter = [...name.trim()][0]?.toUpperCase() ?? '?'
  return (
    <View style={[styles.letterDot, circle, gradientFill(`linear-gradient(145deg, ${from}, ${to})`)]}>
      <Text allowFontScaling={false} style={[styles.letter, { fontSize: Math.round(size * 0.42) }]}>
        {letter}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  picture: { overflow: 'hidden', backgroundColor: colors.bgTertiary },
  letterDot: { alignItems: 'center', justifyContent: 'center', borderWidth: 1, borderColor: whiteA(0.06) },
  letter: { color: colors.textHeading, fontFamily: fonts.extrabold },
})
