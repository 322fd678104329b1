import { useMemo, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { openPersonProfile, openPrivateChat } from '@/chat/openPerson'
import { useNameMaps } from '@/core/displayNames'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { SearchField } from '@/ui/fields/SearchField'
import { Icon } from '@/ui/Icon'
import { rowLayout } from '@/ui/motion/layoutMotion'
import { Moving } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { useOpenGates } from '@/ui/openGates'
import { PageHeader } from '@/ui/PageHeader'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { AddFriendRow } from './AddFriendRow'
import { FriendList } from './FriendList'
import { friendItems, type FriendTab } from './friendListRules'
import { FriendTabs } from './FriendTabs'
import { useFriends } from './useFriends'

/** The user's friends, and the requests on both sides. */
export function FriendsScreen() {
  const insets = useSafeAreaInsets()
  const { friends, incoming, outgoing, loading, loadFailed, load, respond, ask } = useFriends()
  const [tab, setTab] = useState<FriendTab>('all')
  const [typed, setTyped] = useState('')
  const [isAdding, setAdding] = useState(false)
  const names = useNameMaps()
  const { run } = useOpenGates()
  const open = useMemo(
    () => ({
      openChat: (userId: number, name: string) =>
        void run((stillHere) => openPrivateChat({ userId, name }, stillHere)),
      openProfile: (userId: number) => void run((stillHere) => openPersonProfile(userId, stillHere)),
    }),
    [run],
  )
  const items = useMemo(
    () => friendItems({ friends, incoming, outgoing }, { tab, typed, names, loadFailed }),
    [friends, incoming, outgoing, tab, typed, names, loadFailed],
  )

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('friends.title')} icon="users">
        <PressScale
          accessibilityRole="button"
          aria-expanded={isAdding}
          onPress={() => setAdding(!isAdding)}
          style={[styles.add, isAdding && styles.adding]}
        >
          <Icon name="user-plus" size={16} color={colors.accent} />
          <OneLine style={[styles.addText, dirStyle(langDir())]}>{t('friends.add')}</OneLine>
        </PressScale>
      </PageHeader>
      <FriendTabs tab={tab} waiting={incoming.length} onChoose={setTab} />
      {isAdding && <AddFriendRow onSend={ask} onSent={() => setAdding(false)} />}
      <Moving layout={rowLayout} style={styles.search}>
        <SearchField value={typed} onChangeText={setTyped} placeholder={t('friends.searchPh')} />
      </Moving>
      {loading ? (
        <SlowSpinner style={styles.waiting} />
      ) : (
        <FriendList listKey={tab} typed={typed} items={items} respond={respond} onRetry={load} {...open} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 36,
    marginRight: 6,
    paddingHorizontal: 12,
    borderRadius: 18,
    backgroundColor: colors.accentSoft,
  },
  adding: { backgroundColor: colors.bgActive },
  addText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
  search: { flexDirection: 'row', marginHorizontal: 14, marginTop: 10, marginBottom: 2 },
  waiting: { marginTop: 48 },
})
