import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import { isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { maskPhone } from '@/messaging/people/contactsIntroRules'
import type { PhoneBookEntry, PhoneKey } from '@/messaging/people/phoneBookRules'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'

interface InviteeRowProps {
  entry: PhoneBookEntry
  state: 'free' | 'running' | 'invited'
  onInvite: (phone: PhoneKey) => void
}

/** Somebody of the phone book who is not on the service yet. */
export const InviteeRow = memo(function InviteeRow({ entry, state, onInvite }: InviteeRowProps) {
  const { key, label } = entry
  const isInvited = state === 'invited'
  return (
    <View testID="invitee" style={styles.row}>
      <PersonLine
        avatar={<Avatar name={label || key} oneLetter />}
        name={label || key}
        about={isolateLtr(maskPhone(key))}
      />
      <BusyButton
        look="quiet"
        label={t(isInvited ? 'contacts.invited' : 'contacts.invite')}
        icon={isInvited ? <Icon name="check" size={15} color={colors.accent} /> : undefined}
        busy={state === 'running'}
        disabled={isInvited}
        onPress={() => onInvite(key)}
        style={styles.button}
      />
    </View>
  )
})

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, height: 64, paddingHorizontal: 16 },
  button: { minWidth: 72, minHeight: 36, paddingHorizontal: 12, borderRadius: 18 },
})
