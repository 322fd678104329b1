import { memo } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useName } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { EmptyText } from '@/ui/text/EmptyText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useBusy } from '@/ui/useBusy'

interface FoundUsersProps {
  users: readonly Person[]
  searching: boolean
  failed: boolean
  onStart: (user: Person) => Promise<void>
}

/** People of the service with whom a chat can be started. */
export const FoundUsers = memo(function FoundUsers({ users, searching, failed, onStart }: FoundUsersProps) {
  return (
    <View style={styles.section}>
      <View style={[styles.heading, readingRow()]}>
        <AppText style={styles.label}>{t('chats.users')}</AppText>
        {searching && users.length === 0 && <ActivityIndicator size="small" color={colors.accent} />}
      </View>
      {users.map((user) => (
        <Moving key={user.id} entering={swapIn}>
          <FoundUser user={user} onStart={onStart} />
        </Moving>
      ))}
      {failed && <EmptyText>{t('channel.searchFailed')}</EmptyText>}
    </View>
  )
})

function FoundUser({ user, onStart }: { user: Person } & Pick<FoundUsersProps, 'onStart'>) {
  const name = useName(user.id, user.displayName || user.username)
  const { busy, run } = useBusy()
  const start = () => void run(() => onStart(user))
  return (
    <PressRow testID="found-user" accessibilityRole="button" onPress={start} style={styles.row}>
      <Avatar size="sm" name={name} id={user.id} userId={user.id} uri={user.avatar} online={user.isOnline} />
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        <OneLine style={[styles.username, dirStyle('ltr')]}>{`@${user.username}`}</OneLine>
      </View>
      {busy ? (
        <ActivityIndicator size={18} color={colors.accent} />
      ) : (
        <Icon name="chat" size={18} color={colors.accent} />
      )}
    </PressRow>
  )
}

const styles = StyleSheet.create({
  section: { paddingBottom: 6 },
  heading: { alignItems: 'center', gap: 8, height: 32, paddingHorizontal: 16 },
  label: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textMuted },
  // The smaller pictures stand in the column of the chats' own.
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    minHeight: 56,
    paddingLeft: 20,
    paddingRight: 16,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textHeading },
  username: { ...textStyles.note, color: colors.textMuted },
})
