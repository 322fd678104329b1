import { memo } from 'react'
import { Pressable, StyleSheet } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import { useName } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { SelectCheck } from '@/ui/fields/SelectCheck'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'

interface FriendPickProps {
  user: Person
  on: boolean
  onToggle: (user: Person) => void
}

export const FriendPick = memo(function FriendPick({ user, on, onToggle }: FriendPickProps) {
  const { id, displayName, username, avatar, isOnline } = user
  const name = useName(id, displayName || username)
  return (
    <Pressable
      testID="friend-pick"
      role="checkbox"
      aria-checked={on}
      aria-label={name}
      onPress={() => onToggle(user)}
      android_ripple={ROW_RIPPLE}
      style={({ pressed }) => [styles.row, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
    >
      <PersonLine
        avatar={<Avatar name={name} id={id} userId={id} uri={avatar} online={isOnline} />}
        name={name}
        about={`@${username}`}
      />
      <SelectCheck on={on} />
    </Pressable>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: 62, paddingHorizontal: 16 },
})
