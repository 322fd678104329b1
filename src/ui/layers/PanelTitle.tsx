import { StyleSheet, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'

/** What a slide panel is for, and the way out of it. */
export function PanelTitle({ title, onClose }: { title: string; onClose: () => void }) {
  return (
    <View style={styles.bar}>
      <IconButton
        icon="close"
        label={t('common.close')}
        size={20}
        color={colors.textSecondary}
        onPress={onClose}
        style={styles.close}
      />
      <OneLine accessibilityRole="header" style={[styles.title, textAt('left', langDir())]}>
        {title}
      </OneLine>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 44 },
  close: { width: 36, height: 36, borderRadius: 18 },
  title: { ...textStyles.heading, flex: 1, color: colors.textHeading },
})
