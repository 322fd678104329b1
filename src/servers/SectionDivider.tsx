import { memo } from 'react'
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native'
import type { ServerSection } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { threshold } from '@/ui/motion/motionRules'
import { Turn } from '@/ui/motion/Turn'
import { onRightClick } from '@/ui/rightClick'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'

interface SectionDividerProps {
  section: ServerSection
  collapsed: boolean
  onToggle: (section: ServerSection) => void
  onAdd?: (section: ServerSection) => void
  onLongPress?: (section: ServerSection, event: GestureResponderEvent) => void
}

/** The head of a category, which folds its channels away. */
export const SectionDivider = memo(function SectionDivider(props: SectionDividerProps) {
  const { section, collapsed, onToggle, onAdd, onLongPress } = props
  const openMenu = onLongPress && ((event: GestureResponderEvent) => onLongPress(section, event))
  return (
    <View style={styles.head} {...(openMenu && onRightClick(openMenu))}>
      <Pressable
        accessibilityRole="button"
        aria-expanded={!collapsed}
        hitSlop={{ top: 6, bottom: 6 }}
        delayLongPress={threshold.longPressMs}
        onPress={() => onToggle(section)}
        onLongPress={openMenu}
        style={styles.label}
      >
        <OneLine style={[styles.name, dirStyle(writtenDir(section.name))]}>{section.name}</OneLine>
        <Turn key={section.id} turned={collapsed} deg={-90}>
          <Icon name="chevron-down" size={13} color={colors.chName} />
        </Turn>
      </Pressable>
      {onAdd && (
        <IconButton
          icon="plus"
          label={t('channel.addNew')}
          size={17}
          color={colors.chName}
          onPress={() => onAdd(section)}
          style={styles.add}
        />
      )}
    </View>
  )
})

const styles = StyleSheet.create({
  head: {
    height: 42,
    paddingTop: 14,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 16,
    paddingRight: 12,
  },
  label: {
    flex: 1,
    minWidth: 0,
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    userSelect: 'none',
  },
  name: { ...textStyles.body, fontFamily: fonts.medium, flexShrink: 1, color: colors.chName },
  add: { width: 28, height: 28 },
})
