import { StyleSheet, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { ServerMenuItem } from './ServerMenuItem'
import { MUTE_OPTIONS } from './serverMuteRules'

interface ServerMutePageProps {
  onBack: () => void
  /** null mutes without an end. */
  onPick: (minutes: number | null) => void
}

/** How long to mute a server, as a page of its sheet. */
export function ServerMutePage({ onBack, onPick }: ServerMutePageProps) {
  return (
    <View>
      <PressRow
        accessibilityRole="button"
        accessibilityLabel={t('common.back')}
        onPress={onBack}
        style={styles.back}
      >
        <Icon name="chevron-left" size={20} color={colors.textSecondary} />
        <OneLine style={[styles.title, textAt('left', langDir())]}>{t('srv.mute')}</OneLine>
      </PressRow>
      {MUTE_OPTIONS.map(({ minutes, label }) => (
        <ServerMenuItem key={label} icon="bell-off" label={label} onPress={() => onPick(minutes)} />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  back: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 50,
    gap: 14,
    paddingHorizontal: 12,
    borderRadius: 12,
    overflow: 'hidden',
  },
  title: { ...textStyles.label, fontFamily: fonts.bold, flex: 1, color: colors.textHeading },
})
