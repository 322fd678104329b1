import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { PersonButton } from '@/avatars/PersonButton'
import type { Friendship } from '@/core/protocol'
import { isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { oncePressed } from '@/ui/oncePressed'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import type { FriendItem } from './friendListRules'
import { PersonAction } from './PersonAction'

export interface FriendActs {
  openChat: (userId: number, name: string) => void
  openProfile: (userId: number) => void
  respond: (request: Friendship, accepts: boolean) => void
}

interface FriendRowProps extends FriendActs {
  item: Extract<FriendItem, { row: Friendship }>
}

export const FriendRow = memo(function FriendRow({ item, openChat, openProfile, respond }: FriendRowProps) {
  const { kind, row, name } = item
  const { id, username, isOnline } = row.user
  return (
    <View testID="friend-row" style={styles.row}>
      <PersonButton
        person={row.user}
        name={name}
        about={`${isolateLtr(`@${username}`)} · ${t(isOnline ? 'status.online' : 'chat.offline')}`}
        onPress={kind === 'friend' ? () => openProfile(id) : undefined}
      />
      {kind === 'friend' && (
        <PersonAction icon="chat" label={t('info.message')} onPress={() => openChat(id, name)} />
      )}
      {kind === 'incoming' && (
        <>
          <PersonAction
            icon="check"
            look="accent"
            label={t('friends.accept')}
            onPress={oncePressed(() => respond(row, true))}
          />
          <PersonAction
            icon="close"
            look="danger"
            label={t('friends.decline')}
            onPress={oncePressed(() => respond(row, false))}
          />
        </>
      )}
      {kind === 'outgoing' && <AppText style={styles.waiting}>{t('friends.pending')}</AppText>}
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, height: 64, paddingRight: 16 },
  waiting: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textMuted },
})
