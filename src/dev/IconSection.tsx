import { StyleSheet, Text, View } from 'react-native'
import { Icon } from '@/ui/Icon'
import { type IconName, iconPaths } from '@/ui/iconPaths'
import { colors, fonts, textStyles } from '@/ui/theme'
import { say, Section } from './DevParts'

export function IconSection() {
  return (
    <Section title={say('نمادها', 'Icons')}>
      {(Object.keys(iconPaths) as IconName[]).map((name) => (
        <View key={name} style={styles.cell}>
          <Icon name={name} color={colors.textPrimary} />
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
        </View>
      ))}
    </Section>
  )
}

const styles = StyleSheet.create({
  cell: { width: 62, alignItems: 'center', gap: 6, paddingVertical: 6 },
  name: { ...textStyles.tiny, fontFamily: fonts.regular, color: colors.textMuted },
})
