import { StyleSheet, Text, View } from 'react-native'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { colors, fonts, whiteA } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'

interface ServerLogoProps {
  server: { name: string; icon: string | null }
  size?: number
}

/** A server's own picture, large, on its own screens. */
export function ServerLogo({ server: { name, icon }, size = 50 }: ServerLogoProps) {
  const picture = usePictureSource(icon)
  return (
    <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }]}>
      {picture ? (
        <Picture key={picture.uri} {...picture} radius={size / 2} />
      ) : (
        <View style={[styles.fill, LETTER_GROUND]}>
          <Text allowFontScaling={false} style={[styles.letter, { fontSize: Math.round(size * 0.4) }]}>
            {[...name.trim()][0]?.toUpperCase() ?? '?'}
          </Text>
        </View>
      )}
    </View>
  )
}

const LETTER_GROUND = gradientFill(`linear-gradient(135deg, ${colors.accent}, ${colors.accentDeep})`)

const styles = StyleSheet.create({
  circle: { overflow: 'hidden', borderWidth: 1, borderColor: whiteA(0.1) },
  fill: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  letter: { color: colors.bgPrimary, fontFamily: fonts.semibold },
})
