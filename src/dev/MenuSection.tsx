import { useRef, useState } from 'react'
import { Pressable, StyleSheet, Text, type View } from 'react-native'
import { localDigits } from '@/i18n/text'
import { threshold } from '@/ui/motion/motionRules'
import { anchorFromEvent, measureAnchor } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover, Popover } from '@/ui/popover/Popover'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { ROW_RIPPLE } from '@/ui/rowFeedback'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { DevButton, say, Section } from './DevParts'

const rowItems = (): PopoverItem[] => [
  { label: say('سنجاق کردن', 'Pin'), icon: menuIcon('pin') },
  {
    label: say('بی\u200cصدا', 'Mute'),
    icon: menuIcon('bell-off'),
    submenu: {
      key: 'mute',
      title: say('بی\u200cصدا تا کی؟', 'Mute for how long?'),
      items: [
        { label: say('یک ساعت', 'One hour'), checked: true },
        { label: say('هشت ساعت', 'Eight hours') },
        { label: say('یک روز', 'One day') },
        { label: say('یک هفته', 'One week') },
        { label: say('تا وقتی روشن کنم', 'Until I turn it on') },
      ],
    },
  },
  {
    label: say('نشان\u200cدار', 'Mark as unread'),
    icon: menuIcon('chat'),
    hint: say('فقط برای تو', 'Only for you'),
  },
  { label: say('بایگانی', 'Archive'), icon: menuIcon('archive'), disabled: true },
  { label: say('حذف گفتگو', 'Delete chat'), icon: menuIcon('trash'), danger: true },
]

const days = (): PopoverItem[] =>
  Array.from({ length: 31 }, (_, index) => ({ label: localDigits(index + 1), checked: index === 11 }))

async function openBeside(view: View | null, items: PopoverItem[], width: number): Promise<void> {
  const anchor = await measureAnchor(view)
  if (anchor) openPopover({ anchor, items, width })
}

export function MenuSection() {
  const button = useRef<View>(null)
  const picker = useRef<View>(null)
  const [held, setHeld] = useState(false)
  return (
    <Section title={say('منوها', 'Menus')}>
      <Pressable
        testID="menu-row"
        delayLongPress={threshold.longPressMs}
        android_ripple={ROW_RIPPLE}
        onPress={(event) => openPopover({ anchor: anchorFromEvent(event), items: rowItems() })}
        onLongPress={(event) =>
          openPopover({ anchor: anchorFromEvent(event), items: rowItems(), haptic: 'longPress', width: 210 })
        }
        style={styles.row}
      >
        <AppText style={styles.text}>{say('این ردیف را لمس کن یا نگه دار', 'Tap or hold this row')}</AppText>
      </Pressable>
      <DevButton
        ref={button}
        testID="menu-button"
        label={say('منوی دکمه', 'Menu of a button')}
        onPress={() => void openBeside(button.current, rowItems(), 230)}
      />
      <DevButton
        ref={picker}
        testID="menu-long"
        label={say('روز تولد', 'Day of birth')}
        onPress={() => void openBeside(picker.current, days(), 120)}
      />
      <DevButton
        testID="menu-component"
        label={say('با سربرگ', 'With a header')}
        onPress={() => setHeld((old) => !old)}
      />
      <Popover
        visible={held}
        anchor={{ x: 300, y: 120 }}
        items={rowItems()}
        onClose={() => setHeld(false)}
        header={<Text style={styles.header}>{say('سربرگ منو', 'Header block')}</Text>}
      />
    </Section>
  )
}

const styles = StyleSheet.create({
  row: { width: '100%', padding: 16, borderRadius: 14, backgroundColor: colors.bgSecondary },
  text: { ...textStyles.label, color: colors.textPrimary },
  header: {
    padding: 12,
    borderRadius: 14,
    backgroundColor: colors.bgTertiary,
    color: colors.textPrimary,
    fontFamily: fonts.medium,
  },
})
