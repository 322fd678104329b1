import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { FadedView } from '@/ui/motion/FadedView'
import { colors } from '@/ui/theme'
import { SelectionBar, type SelectionActs } from './SelectionBar'
import { useSelectionFade } from './useSelectionFade'

const HEIGHT = 56
const NO_SELECTION: SelectionActs = { count: 0, onClose: () => {} }

interface ConversationHeaderProps {
  /** What can be done with the selected messages; it takes the place of the row. */
  selection: SelectionActs | null
  /** One row of buttons and titles. */
  children: ReactNode
  below?: ReactNode
}

/** The top of a chat's or a channel's screen. */
export function ConversationHeader({ selection, children, below }: ConversationHeaderProps) {
  const { top } = useSafeAreaInsets()
  const isSelecting = selection !== null
  const { progress, headerStyle } = useSelectionFade(isSelecting)
  return (
    <View style={[styles.header, { paddingTop: top }]}>
      <FadedView away={isSelecting} style={[styles.row, headerStyle]}>
        {children}
      </FadedView>
      <SelectionBar
        progress={progress}
        active={isSelecting}
        top={top}
        height={HEIGHT}
        {...(selection ?? NO_SELECTION)}
      />
      {below}
    </View>
  )
}

const styles = StyleSheet.create({
  header: {
    backgroundColor: colors.bgSecondary,
    borderBottomWidth: 1,
    borderBottomColor: colors.borderSubtle,
  },
  row: { flexDirection: 'row', alignItems: 'center', height: HEIGHT, paddingHorizontal: 4 },
})
