import type { ReactNode } from 'react'
import { type LayoutChangeEvent, StyleSheet, Text } from 'react-native'
import { badgeNum } from '@/messaging/badgeRules'
import { entering, exiting, springLayout } from '@/ui/motion/layoutMotion'
import { curve, duration, easing, spring } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { Moving } from '@/ui/motion/Moving'
import { PopBadge } from '@/ui/motion/PopBadge'
import { PressScale } from '@/ui/motion/PressScale'
import { colors, fonts, ofSize, textStyles } from '@/ui/theme'
import { TAB_SLOT_ACTIVE, TAB_SLOT_IDLE, tabLabel } from './navRules'

export const TAB_HEIGHT = 40
const LONG_PRESS_MS = 350

const slotLayout = springLayout(spring.fastSpatial)

const LABEL_DELAY = 50
const LABEL_MS = LABEL_DELAY + duration.fast

/** The label waits until its slot has begun to widen. */
function labelCurve(t: number): number {
  'worklet'
  return curve.outQuint(clamp((t * LABEL_MS - LABEL_DELAY) / duration.fast, 0, 1))
}

const labelIn = entering({ opacity: { from: 0, to: 1, run: { duration: LABEL_MS, easing: labelCurve } } })
const labelOut = exiting({ opacity: { from: 1, to: 0, run: { duration: 90, easing: easing.out } } })

interface NavTabProps {
  icon: ReactNode
  label: string
  active: boolean
  unread?: number
  onPress: () => void
  onLongPress?: () => void
  /** What a long press does. */
  hint?: string
  onLayout?: (event: LayoutChangeEvent) => void
}

export function NavTab(props: NavTabProps) {
  const { icon, label, active, unread = 0, onPress, onLongPress, hint, onLayout } = props
  return (
    <Moving layout={slotLayout} onLayout={onLayout} style={active ? TAB_SLOT_ACTIVE : TAB_SLOT_IDLE}>
      <PressScale
        role="tab"
        aria-selected={active}
        aria-label={tabLabel(label, unread)}
        accessibilityActions={onLongPress && [{ name: 'longpress', label: hint }]}
        onAccessibilityAction={onLongPress}
        scaleTo={0.9}
        delayLongPress={LONG_PRESS_MS}
        onPress={onPress}
        onLongPress={onLongPress}
        style={({ pressed }) => [styles.tab, pressed && !active && styles.pressed]}
      >
        {/* Its slot glides as a whole; the icon has its own way within it. */}
        <Moving layout={slotLayout}>
          {icon}
          <PopBadge visible={unread > 0} value={unread} style={styles.badge}>
            <Text allowFontScaling={false} style={styles.count}>
              {badgeNum(unread)}
            </Text>
          </PopBadge>
        </Moving>
        {active && (
          <Moving entering={labelIn} exiting={labelOut} style={styles.labelArea}>
            <Text numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.label}>
              {label}
            </Text>
          </Moving>
        )}
      </PressScale>
    </Moving>
  )
}

const styles = StyleSheet.create({
  tab: {
    height: TAB_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
    paddingHorizontal: 14,
    borderRadius: 16,
  },
  pressed: { backgroundColor: colors.bgHover },
  badge: {
    position: 'absolute',
    top: -4,
    right: -8,
    minWidth: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 3,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: colors.bgSecondary,
    backgroundColor: colors.unread,
  },
  count: { fontFamily: fonts.bold, ...ofSize(9), lineHeight: 14, marginTop: 2, color: colors.unreadText },
  labelArea: { flexShrink: 1, minWidth: 0 },
  label: { ...textStyles.hint, fontFamily: fonts.bold, color: colors.accent },
})
