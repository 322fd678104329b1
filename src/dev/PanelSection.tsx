import { useState } from 'react'
import { FlatList, Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { localDigits } from '@/i18n/text'
import { SelectCheck } from '@/ui/fields/SelectCheck'
import { Icon } from '@/ui/Icon'
import { SlidePanel } from '@/ui/layers/SlidePanel'
import { PressRow } from '@/ui/PressRow'
import { colors, textStyles } from '@/ui/theme'
import { DevButton, say, Section } from './DevParts'

const people = Array.from({ length: 40 }, (_, index) => index + 1)

function Header({ onClose }: { onClose: () => void }) {
  const title = say('افزودن عضو', 'Add members')
  const placeholder = say('جستجوی نام', 'Search a name')
  return (
    <View style={styles.header}>
      <View style={styles.bar}>
        <Text style={[styles.title, dirStyle(detectDirection(title))]}>{title}</Text>
        <Pressable testID="panel-close" accessibilityRole="button" onPress={onClose} hitSlop={10}>
          <Icon name="close" size={22} color={colors.textSecondary} />
        </Pressable>
      </View>
      <TextInput
        testID="panel-search"
        placeholder={placeholder}
        placeholderTextColor={colors.textMuted}
        style={[styles.search, dirStyle(detectDirection(placeholder))]}
      />
    </View>
  )
}

export function PanelSection() {
  const [open, setOpen] = useState<'full' | 'fitted' | null>(null)
  const [chosen, setChosen] = useState<readonly number[]>([2])
  const close = () => setOpen(null)
  const toggle = (panel: 'full' | 'fitted') => setOpen((old) => (old === panel ? null : panel))
  const choose = (id: number) =>
    setChosen((old) => (old.includes(id) ? old.filter((other) => other !== id) : [...old, id]))

  return (
    <Section title={say('پنل\u200cها', 'Panels')}>
      <DevButton
        testID="panel-full"
        label={say('تمام\u200cقد', 'Full height')}
        onPress={() => toggle('full')}
      />
      <DevButton
        testID="panel-fitted"
        label={say('به اندازهٔ محتوا', 'As high as its content')}
        onPress={() => toggle('fitted')}
      />
      <SlidePanel visible={open === 'full'} full onClose={close} header={<Header onClose={close} />}>
        <FlatList
          data={people}
          extraData={chosen}
          style={styles.list}
          keyExtractor={String}
          renderItem={({ item }) => (
            <PressRow onPress={() => choose(item)} style={styles.row}>
              <Text style={styles.name}>{say(`دوست شمارهٔ ${localDigits(item)}`, `Friend ${item}`)}</Text>
              <SelectCheck on={chosen.includes(item)} />
            </PressRow>
          )}
        />
      </SlidePanel>
      <SlidePanel
        visible={open === 'fitted'}
        keyboardAvoiding
        onClose={close}
        header={<Header onClose={close} />}
      >
        <Text style={[styles.note, dirStyle(detectDirection(say('ا', 'a')))]}>
          {say('محتوای کوتاه، پنل کوتاه.', 'Short content, short panel.')}
        </Text>
      </SlidePanel>
    </Section>
  )
}

const styles = StyleSheet.create({
  header: { gap: 12, paddingHorizontal: 16, paddingBottom: 12 },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { ...textStyles.title, color: colors.textHeading },
  search: {
    ...textStyles.field,
    height: 42,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
    color: colors.textPrimary,
  },
  list: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center', height: 56, paddingHorizontal: 16 },
  name: { ...textStyles.label, flex: 1, color: colors.textPrimary, textAlign: 'left' },
  note: { ...textStyles.body, padding: 16, paddingBottom: 40, color: colors.textSecondary },
})
