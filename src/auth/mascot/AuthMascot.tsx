import { type ReactNode, useCallback, useContext, useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated'
import Svg, { Circle, Ellipse, G, LinearGradient, Path, RadialGradient, Stop } from 'react-native-svg'
import {
  CHEEK,
  CHEEK_L,
  CHEEK_R,
  EAR,
  EARS_D,
  EYE_L,
  EYE_R,
  EYE_RADIUS,
  FACE_STOPS,
  GLINTS,
  GLOW,
  HEAD_D,
  INK,
  LIGHT,
  MOUTH_D,
  MOUTH_WIDTH,
  NOSE_D,
  PAW,
  PAW_D,
  PAW_DROP,
  PAW_STOPS,
  TOES_D,
  WHISKER,
  WHISKERS_D,
} from './mascotArt'
import { AuthLayoutTickContext, AuthMascotContext } from './mascotController'
import { useIdleMotion, useMascotPose } from './mascotMotion'
import { MASCOT_SIZE, originOf, PAW_TILT, pawShift, type Point, VIEW } from './mascotRules'

const PAW_L_DIR = pawShift(PAW_TILT, 1)
const PAW_R_DIR = pawShift(-PAW_TILT, 1)

/** A cat that watches what is typed, and covers its eyes when that is a secret. */
export function AuthMascot({ size = MASCOT_SIZE }: { size?: number }) {
  const controller = useContext(AuthMascotContext)
  const tick = useContext(AuthLayoutTickContext)
  const box = useRef<View>(null)

  const reportBox = useCallback(() => {
    if (!controller) return
    box.current?.measureInWindow((x, y, width, height) => {
      if (width > 0) controller.setMascotRect({ x, y, width, height })
    })
  }, [controller])

  useEffect(() => {
    if (tick !== 0) reportBox()
  }, [tick, reportBox])

  const { floatY, blink } = useIdleMotion()
  const { blinkOn, ex, ey, hx, hr, pawL, pawR, pawOp, sqL, sqR } = useMascotPose(controller, size, reportBox)

  const float = useAnimatedStyle(() => ({ transform: [{ translateY: floatY.get() }] }))
  const turn = useAnimatedStyle(() => ({
    transform: [{ translateX: hx.get() }, { rotate: `${hr.get()}deg` }],
  }))
  const eyes = { size, ex, ey, blink, blinkOn }
  const paws = { size, opacity: pawOp }

  return (
    <View
      ref={box}
      aria-hidden
      onLayout={reportBox}
      style={[styles.box, { width: size, height: size }]}
      collapsable={false}
    >
      <Animated.View style={[styles.layer, float]}>
        <Glow size={size} />
        <Animated.View style={[styles.layer, styles.turn, turn]}>
          <Face />
          <Eye at={EYE_L} squint={sqL} {...eyes} />
          <Eye at={EYE_R} squint={sqR} {...eyes} />
          <PawLayer shift={pawL} direction={PAW_L_DIR} {...paws}>
            <Paw id="mascot-paw-left" at={EYE_L} tilt={PAW_TILT} />
          </PawLayer>
          <PawLayer shift={pawR} direction={PAW_R_DIR} {...paws}>
            <Paw id="mascot-paw-right" at={EYE_R} tilt={-PAW_TILT} />
          </PawLayer>
        </Animated.View>
      </Animated.View>
    </View>
  )
}

function Drawing({ children }: { children: ReactNode }) {
  return (
    <Svg
      width="100%"
      height="100%"
      viewBox={`${VIEW.x} ${VIEW.y} ${VIEW.size} ${VIEW.size}`}
      style={[styles.drawing]}
    >
      {children}
    </Svg>
  )
}

function Glow({ size }: { size: number }) {
  return (
    <Svg
      width={0.88 * size}
      height={0.82 * size}
      viewBox="0 0 2 2"
      preserveAspectRatio="none"
      style={[styles.glow, { left: 0.06 * size, top: 0.24 * size }]}
    >
      <RadialGradient id="mascot-glow">
        <Stop offset={0} stopColor={GLOW} stopOpacity={0.42} />
        <Stop offset={0.6} stopColor={GLOW} stopOpacity={0.16} />
        <Stop offset={1} stopColor={GLOW} stopOpacity={0} />
      </RadialGradient>
      <Circle cx={1} cy={1} r={1} fill="url(#mascot-glow)" />
    </Svg>
  )
}

function Face() {
  return (
    <Drawing>
      <LinearGradient id="mascot-face" x1={0} y1={0} x2={0.7} y2={1}>
        {FACE_STOPS.map(({ offset, color }) => (
          <Stop key={offset} offset={offset} stopColor={color} />
        ))}
      </LinearGradient>
      <Path d={HEAD_D} fill="url(#mascot-face)" />
      <Path d={EARS_D} fill={EAR.color} fillOpacity={EAR.opacity} />
      {[CHEEK_L, CHEEK_R].map(({ x, y }) => (
        <Ellipse
          key={x}
          cx={x}
          cy={y}
          rx={CHEEK.rx}
          ry={CHEEK.ry}
          fill={CHEEK.color}
          fillOpacity={CHEEK.opacity}
        />
      ))}
      <Path
        d={WHISKERS_D}
        fill="none"
        stroke={WHISKER.color}
        strokeWidth={WHISKER.width}
        strokeLinecap="round"
      />
      <Path d={MOUTH_D} fill="none" stroke={INK} strokeWidth={MOUTH_WIDTH} strokeLinecap="round" />
      <Path d={NOSE_D} fill={INK} />
    </Drawing>
  )
}

interface EyeProps {
  at: Point
  size: number
  squint: SharedValue<number>
  ex: SharedValue<number>
  ey: SharedValue<number>
  blink: SharedValue<number>
  blinkOn: SharedValue<number>
}

function Eye({ at, size, squint, ex, ey, blink, blinkOn }: EyeProps) {
  const k = size / VIEW.size
  const look = useAnimatedStyle(() => ({
    transform: [
      { translateX: ex.get() * k },
      { translateY: ey.get() * k },
      { scaleY: squint.get() * (1 + (blink.get() - 1) * blinkOn.get()) },
    ],
  }))
  // Not as text: of "12.5px" a phone would read the decimals only.
  const transformOrigin = [...originOf(at).split(' '), 0]
  return (
    <Animated.View style={[styles.layer, { transformOrigin }, look]}>
      <Drawing>
        <Circle cx={at.x} cy={at.y} r={EYE_RADIUS} fill={INK} />
        {GLINTS.map(({ x, y, r, opacity }) => (
          <Circle key={r} cx={at.x + x} cy={at.y + y} r={r} fill={LIGHT} fillOpacity={opacity} />
        ))}
      </Drawing>
    </Animated.View>
  )
}

interface PawLayerProps {
  size: number
  opacity: SharedValue<number>
  shift: SharedValue<number>
  direction: Point
  children: ReactNode
}

function PawLayer({ size, opacity, shift, direction, children }: PawLayerProps) {
  const k = size / VIEW.size
  const slide = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateX: shift.get() * direction.x * k }, { translateY: shift.get() * direction.y * k }],
  }))
  return <Animated.View style={[styles.layer, slide]}>{children}</Animated.View>
}

function Paw({ id, at, tilt }: { id: string; at: Point; tilt: number }) {
  return (
    <Drawing>
      <LinearGradient id={id} x1={0} y1={0} x2={0} y2={1}>
        {PAW_STOPS.map(({ offset, color }) => (
          <Stop key={offset} offset={offset} stopColor={color} />
        ))}
      </LinearGradient>
      <G transform={`translate(${at.x} ${at.y + PAW_DROP}) rotate(${tilt})`}>
        <Path d={PAW_D} transform="translate(6 18)" fill={PAW.shadow} />
        <Path d={PAW_D} fill={`url(#${id})`} stroke={PAW.edge} strokeWidth={8} />
        <Path d={TOES_D} fill="none" stroke={PAW.toes} strokeWidth={10} strokeLinecap="round" />
      </G>
    </Drawing>
  )
}

const styles = StyleSheet.create({
  box: { alignSelf: 'center', marginBottom: 10, pointerEvents: 'none' },
  layer: StyleSheet.absoluteFill,
  turn: { transformOrigin: '50% 88%' },
  glow: { position: 'absolute' },
  drawing: { position: 'absolute', left: 0, top: 0, overflow: 'visible' },
})
