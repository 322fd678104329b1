import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useContacts } from '@/messaging/people/contactsStore'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'

interface ChatShortcutsProps {
  onOpen: (route: '/friends' | '/contacts') => void
}

export const ChatShortcuts = memo(function ChatShortcuts({ onOpen }: ChatShortcutsProps) {
  const hasContacts = useContacts((state) => state.available)
  return (
    <View style={styles.row}>
      <Shortcut icon="users" label={t('friends.title')} onPress={() => onOpen('/friends')} />
      {hasContacts && (
        <>
          <View style={styles.divider} />
          <Shortcut icon="phone" label={t('contacts.title')} onPress={() => onOpen('/contacts')} />
        </>
      )}
    </View>
  )
})

function Shortcut({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  return (
    <PressRow accessibilityRole="button" onPress={onPress} style={styles.shortcut}>
      <Icon name={icon} size={18} color={colors.accent} />
      <OneLine style={[styles.label, dirStyle(langDir())]}>{label}</OneLine>
    </PressRow>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', height: 50, paddingHorizontal: 14 },
  shortcut: {
    flex: 1,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 10,
    overflow: 'hidden',
  },
  divider: { width: 1, height: 20, marginHorizontal: 6, backgroundColor: colors.border },
  label: { ...textStyles.body, fontFamily: fonts.medium, color: colors.textPrimary },
})
