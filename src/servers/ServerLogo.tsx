import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { absoluteUrl } from '@/core/serverAddress'
import { gradientFill } from '@/platform/gradient'
import { Picture } from '@/platform/Picture'
import { colors, fonts, whiteA } from '@/ui/theme'

interface ServerLogoProps {
  server: { name: string; icon: string | null }
  size?: number
}

/** A server's own picture, large, on its own screens. */
export function ServerLogo({ server: { name, icon }, size = 50 }: ServerLogoProps) {
  const [failed, setFailed] = useState<string | null>(null)
  const address = absoluteUrl(icon)
  const shown = address && address !== failed ? address : null
  return (
    <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }]}>
      {shown ? (
        <Picture key={shown} uri={shown} radius={size / 2} onError={() => setFailed(shown)} />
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
