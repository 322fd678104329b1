import type { ReactNode } from 'react'
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { writtenDir } from '@/i18n/direction'
import { MotionScope } from '@/ui/motion/Moving'
import { useHeld } from '@/ui/motion/usePresence'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { ToastLayer } from '@/ui/toast/ToastView'
import { glideClip } from './cardGlide'
import { Layer } from './layerHost'
import { useLowSheet } from './lowSheet'
import { PageSwitch } from './PageSwitch'
import { type SheetDrag, useSheetMotion } from './sheetMotion'
import { CARD_MAX_WIDTH, cardLook, CardFooting, Grip, SheetBackdrop } from './sheetParts'
import { useLayerPresence } from './useLayerPresence'

interface SheetProps {
  visible: boolean
  /** Asks the owner to hide the sheet. */
  onClose: () => void
  /** Whether a downward drag may close the sheet; false for content that scrolls. */
  dragToClose?: boolean
  /** The sheet has left the screen. */
  onClosed?: () => void
  children: ReactNode
}

/** A card from the bottom edge with a few actions or choices. Only its owner closes it. */
export function Sheet(props: SheetProps) {
  const { onClosed, onClose, children } = props
  const { visible, present, gone } = useLayerPresence(props.visible, onClosed)
  const content = useHeld(children, visible)
  if (!present) return null
  return (
    <Layer active={visible} onBack={() => visible && onClose()}>
      <SheetBody {...props} visible={visible} onGone={gone}>
        {content}
      </SheetBody>
      <ToastLayer active={visible} />
    </Layer>
  )
}

const DRAG: SheetDrag = {
  activeY: 12,
  failY: -12,
  failX: 14,
  follow: (travel) => {
    'worklet'
    return Math.max(0, travel)
  },
}

function SheetBody({
  visible,
  onClose,
  onGone,
  dragToClose = true,
  children,
}: SheetProps & { onGone: () => void }) {
  const insets = useSafeAreaInsets()
  const low = useLowSheet()
  const motion = useSheetMotion({
    visible,
    onClose,
    onGone,
    drag: DRAG,
    draggable: dragToClose,
    glides: true,
  })

  return (
    <>
      <SheetBackdrop visible={visible} style={motion.backdropStyle} onPress={motion.askToClose} />
      <GestureDetector gesture={motion.gesture}>
        <Animated.View
          layout={motion.layout}
          style={[styles.place, motion.cardStyle]}
          accessibilityViewIsModal
        >
          <CardFooting />
          <Animated.View {...motion.cardProps} style={[styles.card, { paddingBottom: insets.bottom + 10 }]}>
            <View style={styles.grip}>
              <Grip />
            </View>
            <View {...low}>
              <MotionScope>{children}</MotionScope>
            </View>
          </Animated.View>
        </Animated.View>
      </GestureDetector>
    </>
  )
}

/** What a sheet is about. */
export const SheetTitle = ({ text }: { text: string }) => (
  <AppText accessibilityRole="header" style={styles.title}>
    {text}
  </AppText>
)

export interface SheetItemProps {
  icon?: ReactNode
  label: string
  onPress: () => void
  danger?: boolean
  trailing?: ReactNode
  /** Of a row that is one of a choice. */
  selected?: boolean
  /** Of a row that is a switch. */
  checked?: boolean
}

/** A row of a sheet. It only acts; its owner closes the sheet. */
export function SheetItem(props: SheetItemProps) {
  const { icon, label, onPress, danger = false, trailing, selected, checked } = props
  const { fontScale } = useWindowDimensions()
  const plainRole = selected === undefined ? 'button' : 'radio'
  return (
    <PressRow
      onPress={onPress}
      danger={danger}
      role={checked === undefined ? plainRole : 'switch'}
      aria-checked={checked ?? selected}
      style={styles.item}
    >
      {icon}
      <Text
        numberOfLines={fontScale > 1 ? 2 : 1}
        style={[styles.label, textAt('left', writtenDir(label)), danger && { color: colors.danger }]}
      >
        {label}
      </Text>
      {trailing}
    </PressRow>
  )
}

/** Pages inside one sheet; the card follows the height of the page shown. */
export const SheetPages = PageSwitch

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    bottom: 0,
    width: '100%',
    maxWidth: CARD_MAX_WIDTH,
    alignSelf: 'center',
  },
  card: { ...cardLook, ...glideClip, paddingHorizontal: 10 },
  grip: { paddingTop: 8, paddingBottom: 8 },
  title: { ...textStyles.title, paddingHorizontal: 12, paddingBottom: 8, color: colors.textHeading },
  item: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 50,
    paddingVertical: 6,
    gap: 14,
    paddingHorizontal: 12,
    borderRadius: 12,
    overflow: 'hidden',
  },
  label: { ...textStyles.label, flex: 1, color: colors.textPrimary },
})
