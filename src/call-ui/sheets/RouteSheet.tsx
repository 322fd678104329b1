import { StyleSheet, View } from 'react-native'
import type { AudioRoute, RouteRow } from '@/calls/routeRules'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { Sheet, SheetItem } from '@/ui/layers/Sheet'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { routeLooks } from '../routeLooks'

interface RouteSheetProps {
  /** null while the sheet is closed. */
  rows: RouteRow[] | null
  onPick: (kind: AudioRoute) => void
  onClose: () => void
}

const routeName = ({ kind, name }: RouteRow): string =>
  (kind === 'bluetooth' && name) || t(routeLooks[kind].label)

/** Where the call's sound plays. */
export function RouteSheet({ rows, onPick, onClose }: RouteSheetProps) {
  return (
    <Sheet visible={rows !== null} onClose={onClose}>
      <View role="radiogroup" aria-label={t('call.audioOutput')}>
        <AppText style={styles.title}>{t('call.audioOutput')}</AppText>
        {rows?.map((row) => (
          <SheetItem
            key={row.kind}
            label={routeName(row)}
            selected={row.current}
            icon={
              <Icon
                name={routeLooks[row.kind].icon}
                size={19}
                color={row.current ? colors.accent : colors.textSecondary}
              />
            }
            trailing={row.current && <Icon name="check" size={18} color={colors.accent} />}
            onPress={() => onPick(row.kind)}
          />
        ))}
      </View>
    </Sheet>
  )
}

const styles = StyleSheet.create({
  title: { ...textStyles.heading, paddingHorizontal: 12, paddingBottom: 8, color: colors.textHeading },
})
