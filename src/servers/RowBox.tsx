import type { ReactNode } from 'react'
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native'
import { threshold } from '@/ui/motion/motionRules'
import { onRightClick } from '@/ui/rightClick'
import { colors } from '@/ui/theme'

interface RowBoxProps {
  /** Something in it is new. */
  notch?: boolean
  active?: boolean
  label: string
  onPress: () => void
  onLongPress?: (event: GestureResponderEvent) => void
  children: ReactNode
}

/** The frame of a channel's row. */
export function RowBox({
  notch = false,
  active = false,
  label,
  onPress,
  onLongPress,
  children,
}: RowBoxProps) {
  return (
    <View style={styles.place} {...(onLongPress && onRightClick(onLongPress))}>
      {notch && <View style={styles.notch} />}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        delayLongPress={threshold.longPressMs}
        onPress={onPress}
        onLongPress={onLongPress}
        style={({ pressed }) => [styles.row, pressed && styles.pressed, active && styles.active]}
      >
        {children}
      </Pressable>
    </View>
  )
}

const styles = StyleSheet.create({
  place: { paddingHorizontal: 8 },
  notch: {
    position: 'absolute',
    left: 0,
    top: 16,
    width: 4,
    height: 8,
    borderTopRightRadius: 4,
    borderBottomRightRadius: 4,
    backgroundColor: colors.textHeading,
  },
  row: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 10,
    borderRadius: 6,
    outlineOffset: -2,
    userSelect: 'none',
  },
  pressed: { backgroundColor: colors.chHover },
  active: { backgroundColor: colors.chSelected },
})
