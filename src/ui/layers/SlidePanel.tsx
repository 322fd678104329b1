import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { KeyboardSpace } from '@/ui/fields/KeyboardSpace'
import { panelTop } from '@/ui/motion/listMotionRules'
import { rubberBand } from '@/ui/motion/motionRules'
import { useHeld } from '@/ui/motion/usePresence'
import { ToastLayer } from '@/ui/toast/ToastView'
import { Layer } from './layerHost'
import { type SheetDrag, useSheetMotion } from './sheetMotion'
import { CARD_MAX_WIDTH, cardLook, CardFooting, Grip, SheetBackdrop } from './sheetParts'
import { useLayerPresence } from './useLayerPresence'

const PULL_MAX = 24

interface SlidePanelProps {
  visible: boolean
  /** Asks the owner to hide the panel. */
  onClose: () => void
  /** The panel has left the screen. */
  onClosed?: () => void
  /** Fills the height; else the panel is as high as its content. */
  full?: boolean
  /** Between the grip and the content; the panel is dragged by it. */
  header?: ReactNode
  keyboardAvoiding?: boolean
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

/** A tall panel for pickers and searches, dragged by its header above content that scrolls. */
export function SlidePanel(props: SlidePanelProps) {
  const { onClose, onClosed, keyboardAvoiding, header, children } = props
  const { visible, present, gone } = useLayerPresence(props.visible, onClosed)
  const held = useHeld({ header, children }, visible)
  if (!present) return null

  const body = (
    <PanelBody {...props} visible={visible} header={held.header} onGone={gone}>
      {held.children}
    </PanelBody>
  )
  return (
    <Layer active={visible} onBack={() => visible && onClose()} underNavigationBar={false}>
      {keyboardAvoiding ? <KeyboardSpace>{body}</KeyboardSpace> : body}
      <ToastLayer active={visible} />
    </Layer>
  )
}

const DRAG: SheetDrag = {
  activeY: [-10, 10],
  failX: 16,
  follow: (travel) => {
    'worklet'
    return travel >= 0 ? travel : rubberBand(travel, 0, PULL_MAX)
  },
}

function PanelBody({
  visible,
  onClose,
  onGone,
  full = false,
  header,
  style,
  children,
}: SlidePanelProps & { onGone: () => void }) {
  const insets = useSafeAreaInsets()
  const motion = useSheetMotion({
    visible,
    onClose,
    onGone,
    drag: DRAG,
    draggable: true,
    glides: false,
  })

  return (
    <>
      <SheetBackdrop visible={visible} style={motion.backdropStyle} onPress={motion.askToClose} />
      <View style={[styles.area, { marginTop: panelTop(insets.top) }]} pointerEvents="box-none">
        <Animated.View
          style={[styles.place, full ? styles.full : styles.fitted, motion.cardStyle]}
          accessibilityViewIsModal
        >
          <CardFooting />
          <Animated.View {...motion.cardProps} style={[styles.card, full && styles.fill, style]}>
            <GestureDetector gesture={motion.gesture}>
              <View>
                <View style={styles.grip}>
                  <Grip />
                </View>
                {header}
              </View>
            </GestureDetector>
            {children}
          </Animated.View>
        </Animated.View>
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  area: { flex: 1, justifyContent: 'flex-end' },
  place: { width: '100%', maxWidth: CARD_MAX_WIDTH, alignSelf: 'center' },
  full: { height: '100%' },
  fitted: { maxHeight: '88%' },
  fill: { flex: 1 },
  card: { ...cardLook, flexShrink: 1 },
  grip: { paddingTop: 8, paddingBottom: 6 },
})
