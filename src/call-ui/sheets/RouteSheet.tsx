import { StyleSheet, Text, View } from 'react-native'
import type { AudioRoute, RouteRow } from '@/calls/routeRules'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { Sheet, SheetItem } from '@/ui/layers/Sheet'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'

interface RouteSheetProps {
  /** null while the sheet is closed. */
  rows: RouteRow[] | null
  onPick: (kind: AudioRoute) => void
  onClose: () => void
}

const ICONS: Record<AudioRoute, IconName> = {
  speaker: 'volume',
  earpiece: 'device',
  bluetooth: 'bluetooth',
  wired: 'headset',
  usb: 'headset',
}

function routeName({ kind, name }: RouteRow): string {
  if (kind === 'bluetooth') return name || t('call.bluetooth')
  if (kind === 'speaker' || kind === 'earpiece') return t(`call.${kind}`)
  return t('call.headset')
}

/** Where the call's sound plays. */
export function RouteSheet({ rows, onPick, onClose }: RouteSheetProps) {
  return (
    <Sheet visible={rows !== null} onClose={onClose}>
      <View role="radiogroup" aria-label={t('call.audioOutput')}>
        <Text style={[styles.title, textAt('left', langDir())]}>{t('call.audioOutput')}</Text>
        {rows?.map((row) => (
          <SheetItem
            key={row.kind}
            label={routeName(row)}
            selected={row.current}
            icon={
              <Icon
                name={ICONS[row.kind]}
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
  title: {
    paddingHorizontal: 12,
    paddingBottom: 8,
    color: colors.textHeading,
    fontFamily: fonts.bold,
    fontSize: 16,
  },
})
