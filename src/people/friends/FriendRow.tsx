import { memo } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import type { Friendship } from '@/core/protocol'
import { isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { colors, fonts } from '@/ui/theme'
import { RoundButton } from '../RoundButton'
import type { FriendItem } from './friendListRules'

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
  const { id, username, avatar, isOnline } = row.user
  const presence = t(isOnline ? 'status.online' : 'chat.offline')
  return (
    <View testID="friend-row" style={styles.row}>
      <Pressable
        disabled={kind !== 'friend'}
        accessibilityRole={kind === 'friend' ? 'button' : undefined}
        onPress={() => openProfile(id)}
        android_ripple={ROW_RIPPLE}
        style={({ pressed }) => [styles.person, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
      >
        <PersonLine
          avatar={
            <Avatar
              name={name}
              id={id}
              userId={id}
              uri={avatar}
              online={isOnline}
              dotBorder={colors.bgPrimary}
            />
          }
          name={name}
          about={`${isolateLtr(`@${username}`)} · ${presence}`}
        />
      </Pressable>
      {kind === 'friend' && (
        <RoundButton icon="chat" label={t('info.message')} onPress={() => openChat(id, name)} />
      )}
      {kind === 'incoming' && (
        <>
          <RoundButton
            icon="check"
            look="accent"
            label={t('friends.accept')}
            onPress={() => respond(row, true)}
          />
          <RoundButton
            icon="close"
            look="danger"
            label={t('friends.decline')}
            onPress={() => respond(row, false)}
          />
        </>
      )}
      {kind === 'outgoing' && <Text style={styles.waiting}>{t('friends.pending')}</Text>}
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, height: 64, paddingRight: 16 },
  person: {
    flex: 1,
    minWidth: 0,
    height: 60,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 8,
    paddingHorizontal: 8,
    borderRadius: 12,
  },
  waiting: { color: colors.textMuted, fontFamily: fonts.medium, fontSize: 13 },
})
