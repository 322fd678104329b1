import { StyleSheet, View } from 'react-native'
import Svg, { Ellipse, RadialGradient, Stop, SvgXml } from 'react-native-svg'
import { GLOW } from '@/auth/mascot/mascotArt'
import { POSES } from './poseArt'

interface PoseProps {
  name: keyof typeof POSES
  size: number
}

/** The mascot over a soft glow. It says nothing, so screen readers pass over it. */
export function Pose({ name, size }: PoseProps) {
  const glow = { left: 0.08 * size, top: 0.2 * size, width: 0.84 * size, height: 0.74 * size }
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.box, { width: size, height: size }]}
    >
      <View style={[styles.glow, glow]}>
        <Svg width="100%" height="100%" viewBox="0 0 100 100" preserveAspectRatio="none">
          <RadialGradient id="poseGlow" cx="50%" cy="50%" rx="50%" ry="50%">
            <Stop offset="0" stopColor={GLOW} stopOpacity={0.36} />
            <Stop offset="0.6" stopColor={GLOW} stopOpacity={0.13} />
            <Stop offset="1" stopColor={GLOW} stopOpacity={0} />
          </RadialGradient>
          <Ellipse cx={50} cy={50} rx={50} ry={50} fill="url(#poseGlow)" />
        </Svg>
      </View>
      {/* In a browser the glow, placed as it is, would cover a bare drawing. */}
      <View>
        <SvgXml xml={POSES[name]} width={size} height={size} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  box: { pointerEvents: 'none' },
  glow: { position: 'absolute' },
})
