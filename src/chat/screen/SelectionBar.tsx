import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { type SharedValue, useAnimatedStyle } from 'react-native-reanimated'
import { RollingNumber } from '@/chat/RollingNumber'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { FadedView } from '@/ui/motion/FadedView'
import { useHeld } from '@/ui/motion/usePresence'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

export interface SelectionActs {
  count: number
  onClose: () => void
  /** Each stands only when the selection allows it. */
  onCopy?: () => void
  onForward?: () => void
  onDelete?: () => void
}

interface SelectionBarProps extends SelectionActs {
  progress: SharedValue<number>
  active: boolean
  /** Where the header stands that the bar covers. */
  top: number
  height?: number
}

/** What can be done with the selected messages. */
export const SelectionBar = memo(function SelectionBar(props: SelectionBarProps) {
  const { progress, active, top, height = 52, onClose } = props
  const { count, onCopy, onForward, onDelete } = useHeld(props, active)
  const fade = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: -6 * (1 - progress.get()) }],
  }))
  return (
    <FadedView away={!active} style={[styles.bar, { top, height }, fade]}>
      <Action icon="close" size={20} label={t('chat.clearSelection')} onPress={onClose} />
      <View accessibilityLiveRegion="polite" style={[styles.words, langDir() === 'rtl' && styles.rtl]}>
        <RollingNumber value={count} lineHeight={20} style={styles.count} />
        <AppText numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.text}>
          {t('chat.selected')}
        </AppText>
      </View>
      {onCopy && <Action icon="copy" label={t('common.copy')} onPress={onCopy} />}
      {onForward && <Action icon="forward" label={t('chat.forward')} onPress={onForward} />}
      {onDelete && (
        <Action icon="trash" label={t('common.delete')} color={colors.danger} onPress={onDelete} />
      )}
    </FadedView>
  )
})

interface ActionProps {
  icon: IconName
  label: string
  onPress: () => void
  size?: number
  color?: string
}

function Action({ icon, label, onPress, size = 19, color = colors.textPrimary }: ActionProps) {
  return (
    <IconButton
      icon={icon}
      label={label}
      size={size}
      color={color}
      hitSlop={4}
      onPress={onPress}
      style={styles.action}
    />
  )
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
  },
  words: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 5, paddingHorizontal: 6 },
  rtl: { flexDirection: 'row-reverse', justifyContent: 'flex-end' },
  count: { ...textStyles.label, fontFamily: fonts.bold, color: colors.textHeading },
  text: { ...textStyles.body, fontFamily: fonts.bold, flexShrink: 1, color: colors.textHeading },
  action: { width: 40, height: 40 },
})
