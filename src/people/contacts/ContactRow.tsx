import { memo } from 'react'
import { type GestureResponderEvent, StyleSheet } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import { formatLastSeen } from '@/i18n/format'
import { t } from '@/i18n/text'
import { isFresh, rowHasPresence } from '@/messaging/people/contactListRules'
import { PressRow } from '@/ui/PressRow'
import { onRightClick } from '@/ui/rightClick'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import type { ShownContact } from './contactItemRules'

const HOLD_MS = 350

interface ContactRowProps {
  person: ShownContact
  now: number
  onPress: (person: ShownContact) => void
  onMenu: (person: ShownContact, event: GestureResponderEvent) => void
}

function presenceOf({ contact }: ShownContact, now: number): string {
  const { isOnline, status, lastSeen } = contact
  if (!rowHasPresence(contact)) return ''
  if (!isOnline) return t('chat.lastSeen', { when: formatLastSeen(lastSeen, now) })
  return t(status === 'busy' ? 'chat.busy' : 'status.online')
}

export const ContactRow = memo(function ContactRow({ person, now, onPress, onMenu }: ContactRowProps) {
  const { contact, name, own } = person
  const { userId, avatar, isOnline, status } = contact
  const openMenu = (event: GestureResponderEvent) => onMenu(person, event)
  return (
    <PressRow
      testID="contact"
      accessibilityRole="button"
      onPress={() => onPress(person)}
      delayLongPress={HOLD_MS}
      onLongPress={openMenu}
      style={styles.row}
      {...onRightClick(openMenu)}
    >
      <PersonLine
        avatar={
          <Avatar
            name={name}
            id={userId}
            userId={userId}
            uri={avatar}
            online={rowHasPresence(contact) ? isOnline === true : undefined}
            status={status}
            dotBorder={colors.bgPrimary}
          />
        }
        name={name}
        own={own}
        badge={
          isFresh(contact, now) && (
            <AppText maxFontSizeMultiplier={1.2} style={styles.fresh}>
              {t('contacts.fresh')}
            </AppText>
          )
        }
        about={presenceOf(person, now)}
        live={isOnline === true}
      />
    </PressRow>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: 64, paddingHorizontal: 16, userSelect: 'none' },
  fresh: {
    ...textStyles.tiny,
    overflow: 'hidden',
    paddingHorizontal: 7,
    borderRadius: 8,
    backgroundColor: colors.accentSoft,
    color: colors.accent,
  },
})
