import { StyleSheet, View } from 'react-native'
import { AuthNote } from '@/auth/AuthNote'
import type { RemovalState } from '@/core/protocol'
import { writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide, textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

/** What must be settled before the account can be deleted. */
export function RemovalObstacles({ isAdmin, ownedServers }: RemovalState) {
  const side = readingSide()
  return (
    <>
      {isAdmin && (
        <AuthNote tone="red" icon="shield" text={t('removal.adminCannotDelete')} style={styles.notice} />
      )}
      {ownedServers.length > 0 && (
        <View style={styles.servers}>
          <AuthNote tone="amber" icon="warning" text={t('removal.ownsServers')} style={styles.notice} />
          {ownedServers.map(({ id, name }) => (
            <View key={id} style={[styles.server, readingRow()]}>
              <Icon name="servers" size={18} color={colors.textSecondary} />
              <OneLine style={[styles.name, textAt(side, writtenDir(name))]}>{name}</OneLine>
            </View>
          ))}
        </View>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  notice: { marginBottom: 0 },
  servers: { gap: 8 },
  server: {
    alignItems: 'center',
    gap: 10,
    minHeight: 46,
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: colors.bgTertiary,
  },
  name: { ...textStyles.body, fontFamily: fonts.medium, flex: 1, color: colors.textPrimary },
})
