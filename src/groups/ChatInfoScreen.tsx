import { useLocalSearchParams } from 'expo-router'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { readId } from '@/core/unknownValues'
import { t } from '@/i18n/text'
import { LoadFailed } from '@/ui/LoadFailed'
import { PageHeader } from '@/ui/PageHeader'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { colors } from '@/ui/theme'
import { GroupInfo } from './GroupInfo'
import { PersonInfo } from './PersonInfo'
import { type HeldInfo, useChatInfo } from './useChatInfo'

type Params = {
  id: string
  /** '1': opens the way to bring others in. */
  invite?: string
  /** '1': the chat is not below this screen. */
  openChat?: string
}

/** The details of a chat: the other one's profile, or the group's page. */
export function ChatInfoScreen() {
  const params = useLocalSearchParams<Params>()
  const id = readId(params.id)
  const held = useChatInfo(id)
  const { info } = held
  const opensChat = params.openChat === '1'
  if (!info) return <Waiting {...held} />
  if (info.type !== 'group') return <PersonInfo id={id} info={info} opensChat={opensChat} />
  return <GroupInfo {...held} id={id} info={info} invites={params.invite === '1'} opensChat={opensChat} />
}

/** Of a chat that the list does not know nobody can say yet what it is. */
function Waiting({ state, reload }: HeldInfo) {
  const insets = useSafeAreaInsets()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title="" />
      <View style={styles.middle}>
        {state === 'failed' ? (
          <LoadFailed text={t('info.loadFailed')} onRetry={() => void reload()} />
        ) : (
          <SlowSpinner />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 56 },
})
