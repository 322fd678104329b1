import { router } from 'expo-router'
import { useCallback, useMemo } from 'react'
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Avatar } from '@/avatars/Avatar'
import { PersonLine } from '@/avatars/PersonLine'
import { useOpenPrivateChat } from '@/chat/openPerson'
import { t, type TextKey, tp } from '@/i18n/text'
import type { FoundModel, FoundPerson } from '@/messaging/people/contactsIntroRules'
import type { PhoneBookEntry } from '@/messaging/people/phoneBookRules'
import { BusyButton } from '@/ui/BusyButton'
import { FLOATING_ROOM, FloatingButton } from '@/ui/FloatingButton'
import { PageHeader } from '@/ui/PageHeader'
import { AppText } from '@/ui/text/AppText'
import { SectionTitle } from '@/ui/text/SectionTitle'
import { colors, textStyles } from '@/ui/theme'
import { Pose } from '../Pose'
import { InviteeRow } from './InviteeRow'
import { useFoundContacts } from './useFoundContacts'
import { inviteState, useInvites } from './useInvites'

type FoundItem =
  | { kind: 'section'; key: string; title: TextKey }
  | { kind: 'person'; key: string; person: FoundPerson }
  | { kind: 'invitee'; key: string; entry: PhoneBookEntry }

const keyOf = ({ key }: FoundItem) => key

function itemsOf({ onTavik, notOnTavik }: FoundModel): FoundItem[] {
  const people = onTavik.map((person) => ({ kind: 'person', key: `p-${person.userId}`, person }) as const)
  const invitees = notOnTavik.map((entry) => ({ kind: 'invitee', key: `i-${entry.key}`, entry }) as const)
  return [
    ...(people.length > 0 ? [{ kind: 'section', key: 's-on', title: 'contacts.onTavik' } as const] : []),
    ...people,
    ...(invitees.length > 0
      ? [{ kind: 'section', key: 's-off', title: 'contacts.notOnTavik' } as const]
      : []),
    ...invitees,
  ]
}

/** Shows right after the consent what it was for. */
export function ContactsFoundScreen() {
  const insets = useSafeAreaInsets()
  const found = useFoundContacts()
  const items = useMemo(() => (found ? itemsOf(found) : []), [found])
  const invites = useInvites()
  const openChat = useOpenPrivateChat()
  const renderItem = useCallback(
    ({ item }: { item: FoundItem }) => {
      if (item.kind === 'section') return <SectionTitle text={t(item.title)} />
      if (item.kind === 'person') return <FoundRow person={item.person} onMessage={openChat} />
      const { entry } = item
      return <InviteeRow entry={entry} state={inviteState(invites, entry.key)} onInvite={invites.invite} />
    },
    [openChat, invites],
  )
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title="" />
      <FlatList
        data={items}
        renderItem={renderItem}
        keyExtractor={keyOf}
        ListHeaderComponent={<FoundHead count={found && found.onTavik.length} />}
        contentContainerStyle={{ paddingBottom: FLOATING_ROOM + insets.bottom }}
      />
      <FloatingButton label={t('contacts.startFirst')} onPress={() => router.replace('/contacts')} />
    </View>
  )
}

/** `count`: null while looking. */
function FoundHead({ count }: { count: number | null }) {
  return (
    <View style={styles.head}>
      <Pose name="laugh" size={150} />
      <AppText accessibilityRole="header" style={styles.title}>
        {t('contacts.foundTitle')}
      </AppText>
      {count === null && <ActivityIndicator color={colors.accent} style={styles.waiting} />}
      <AppText style={styles.line}>
        {count === null
          ? t('contacts.finding')
          : count > 0
            ? tp('contacts.foundCount', count)
            : t('contacts.foundNone')}
      </AppText>
    </View>
  )
}

interface FoundRowProps {
  person: FoundPerson
  onMessage: (userId: number, name: string) => void
}

function FoundRow({ person: { userId, name, own, avatar }, onMessage }: FoundRowProps) {
  return (
    <View testID="found-contact" style={styles.row}>
      <PersonLine avatar={<Avatar name={name} id={userId} uri={avatar} />} name={name} own={own} />
      <BusyButton
        label={t('contacts.message')}
        onPress={() => onMessage(userId, name)}
        style={styles.message}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  head: { alignItems: 'center', paddingHorizontal: 24, paddingBottom: 8 },
  title: { ...textStyles.title, marginTop: 8, color: colors.textHeading, textAlign: 'center' },
  waiting: { marginTop: 10 },
  line: { ...textStyles.body, marginTop: 4, color: colors.textSecondary, textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, height: 64, paddingHorizontal: 16 },
  message: { minHeight: 36, paddingHorizontal: 14, borderRadius: 18 },
})
