import { useLocalSearchParams } from 'expo-router'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { readId } from '@/core/unknownValues'
import { colors } from '@/ui/theme'
import { GroupInfo } from './GroupInfo'
import { PersonInfo } from './PersonInfo'
import { useChatInfo } from './useChatInfo'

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
  if (!info) {
    return (
      <View style={styles.waiting}>
        <ActivityIndicator color={colors.accent} />
      </View>
    )
  }
  if (info.type !== 'group') return <PersonInfo id={id} info={info} opensChat={opensChat} />
  return <GroupInfo {...held} id={id} info={info} invites={params.invite === '1'} opensChat={opensChat} />
}

const styles = StyleSheet.create({
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.bgPrimary },
})
