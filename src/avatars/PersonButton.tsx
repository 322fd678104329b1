import type { ReactNode } from 'react'
import { type GestureResponderEvent, StyleSheet } from 'react-native'
import type { Person } from '@/core/protocol'
import { threshold } from '@/ui/motion/motionRules'
import { PressRow } from '@/ui/PressRow'
import { colors } from '@/ui/theme'
import { Avatar } from './Avatar'
import { PersonLine } from './PersonLine'

interface PersonButtonProps {
  person: Pick<Person, 'id' | 'avatar' | 'isOnline'> & { status?: string }
  name: string
  /** In place of the name, as "You". */
  title?: string
  /** Behind the name. */
  mark?: ReactNode
  about: string
  /** Left out, the row leads nowhere. */
  onPress?: () => void
  onLongPress?: (event: GestureResponderEvent) => void
}

/** Somebody in a list whose row leads to them, beside the row's other buttons. */
export function PersonButton({ person, name, title, mark, about, onPress, onLongPress }: PersonButtonProps) {
  const { id, avatar, isOnline, status } = person
  return (
    <PressRow
      disabled={!onPress}
      accessibilityRole={onPress ? 'button' : undefined}
      onPress={onPress}
      delayLongPress={threshold.longPressMs}
      onLongPress={onLongPress}
      style={styles.person}
    >
      <PersonLine
        avatar={
          <Avatar
            name={name}
            id={id}
            userId={id}
            uri={avatar}
            online={isOnline}
            status={status}
            dotBorder={colors.bgPrimary}
          />
        }
        name={title ?? name}
        mark={mark}
        about={about}
      />
    </PressRow>
  )
}

const styles = StyleSheet.create({
  person: {
    flex: 1,
    minWidth: 0,
    height: 60,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 8,
    paddingHorizontal: 8,
    borderRadius: 12,
    userSelect: 'none',
  },
})
