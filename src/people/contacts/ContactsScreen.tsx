import { useCallback, useEffect, useState } from 'react'
import { FlatList, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { CallMiniBar } from '@/call-ui/CallMiniBar'
import { useOpenPrivateChat } from '@/chat/openPerson'
import { serviceNow } from '@/core/serviceTime'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { AudioPlayerBar } from '@/media/AudioPlayerBar'
import { useContacts } from '@/messaging/people/contactsStore'
import { hideOnDrag } from '@/platform/keyboard/hideOnDrag'
import { SearchField } from '@/ui/fields/SearchField'
import { Icon } from '@/ui/Icon'
import { PageHeader } from '@/ui/PageHeader'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { SectionTitle } from '@/ui/text/SectionTitle'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useNow } from '@/ui/useNow'
import { useRefreshControl } from '@/ui/useRefreshControl'
import { useTopOfFound } from '@/ui/useTopOfFound'
import { type ContactListItem, ITEM_HEIGHTS, type ShownContact } from './contactItemRules'
import { ContactRow } from './ContactRow'
import { ContactsAccessCard } from './ContactsAccessCard'
import { ContactsEnd } from './ContactsEnd'
import { InviteeRow } from './InviteeRow'
import { useContactMenu } from './useContactMenu'
import { inviteState, useInvites } from './useInvites'
import { useShownContacts } from './useShownContacts'

const MINUTE = 60_000
const keyOf = ({ key }: ContactListItem) => key

/** Whom the user has saved, and who of the phone book could be invited. */
export function ContactsScreen() {
  const insets = useSafeAreaInsets()
  const [typed, setTyped] = useState('')
  const now = useNow(serviceNow, MINUTE)
  const { items, offsets, isSearching } = useShownContacts(typed, now)
  const list = useTopOfFound<FlatList<ContactListItem>>(typed)
  const { openEdit, openMenu, dialog } = useContactMenu()
  const startChat = useOpenPrivateChat()
  const openChat = useCallback(
    ({ contact, name }: ShownContact) => startChat(contact.userId ?? 0, name),
    [startChat],
  )
  const invites = useInvites()
  const refreshControl = useRefreshControl(syncOrLoad)
  useEffect(() => void useContacts.getState().load(), [])

  const showInvitees = useCallback(() => {
    const index = items.findIndex(({ key }) => key === 'invitees')
    if (index >= 0) list.current?.scrollToIndex({ index, animated: true })
  }, [items, list])

  const renderItem = useCallback(
    ({ item }: { item: ContactListItem }) => {
      switch (item.kind) {
        case 'action':
          return item.key === 'add' ? (
            <ActionRow icon="user-plus" label={t('contacts.add')} onPress={() => openEdit()} />
          ) : (
            <ActionRow icon="share" label={t('contacts.inviteFriends')} onPress={showInvitees} />
          )
        case 'section':
          return <SectionTitle text={t(item.title)} />
        case 'person':
          return <ContactRow person={item} now={now} onPress={openChat} onMenu={openMenu} />
        case 'invitee':
          return (
            <InviteeRow entry={item.entry} state={inviteState(invites, item.key)} onInvite={invites.invite} />
          )
      }
    },
    [openEdit, showInvitees, now, openChat, openMenu, invites],
  )
  const placeOf = useCallback(
    (_: unknown, index: number) => ({
      index,
      offset: offsets[index] ?? 0,
      length: (offsets[index + 1] ?? 0) - (offsets[index] ?? 0),
    }),
    [offsets],
  )

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <AudioPlayerBar />
      <PageHeader title={t('contacts.title')} />
      <View style={styles.search}>
        <SearchField value={typed} onChangeText={setTyped} placeholder={t('contacts.searchPh')} />
      </View>
      <ContactsAccessCard />
      <FlatList
        ref={list}
        data={items}
        renderItem={renderItem}
        keyExtractor={keyOf}
        getItemLayout={placeOf}
        initialNumToRender={14}
        windowSize={9}
        keyboardShouldPersistTaps="handled"
        {...hideOnDrag}
        refreshControl={refreshControl}
        ListFooterComponent={
          <ContactsEnd
            isSearching={isSearching}
            hasPeople={items.some(({ kind }) => kind === 'person' || kind === 'invitee')}
          />
        }
        style={styles.list}
      />
      <CallMiniBar idle />
      <View style={{ height: insets.bottom }} />
      {dialog}
    </View>
  )
}

async function syncOrLoad(): Promise<void> {
  const { syncNow, load } = useContacts.getState()
  if (!(await syncNow({ force: true }))) await load()
}

interface ActionRowProps {
  icon: 'user-plus' | 'share'
  label: string
  onPress: () => void
}

function ActionRow({ icon, label, onPress }: ActionRowProps) {
  return (
    <PressRow accessibilityRole="button" onPress={onPress} style={styles.action}>
      <View style={styles.sign}>
        <Icon name={icon} size={20} color={colors.accent} />
      </View>
      <OneLine style={[styles.actionText, textAt('left', langDir())]}>{label}</OneLine>
    </PressRow>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  search: { flexDirection: 'row', paddingHorizontal: 14, paddingBottom: 6 },
  list: { flex: 1 },
  action: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: ITEM_HEIGHTS.action,
    paddingHorizontal: 16,
  },
  // As wide as the pictures below.
  sign: { width: 44, alignItems: 'center' },
  actionText: { ...textStyles.label, fontFamily: fonts.semibold, flex: 1, color: colors.accent },
})
