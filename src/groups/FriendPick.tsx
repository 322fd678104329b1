import { memo } from 'react'
import { StyleSheet } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import { useName } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { SelectCheck } from '@/ui/fields/SelectCheck'
import { PressRow } from '@/ui/PressRow'

interface FriendPickProps {
  user: Person
  on: boolean
  onToggle: (user: Person) => void
}

export const FriendPick = memo(function FriendPick({ user, on, onToggle }: FriendPickProps) {
  const { id, displayName, username, avatar, isOnline } = user
  const name = useName(id, displayName || username)
  return (
    <PressRow
      testID="friend-pick"
      role="checkbox"
      aria-checked={on}
      aria-label={name}
      onPress={() => onToggle(user)}
      style={styles.row}
    >
      <PersonLine
        avatar={<Avatar name={name} id={id} userId={id} uri={avatar} online={isOnline} />}
        name={name}
        about={`@${username}`}
      />
      <SelectCheck on={on} />
    </PressRow>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, height: 62, paddingHorizontal: 16 },
})
