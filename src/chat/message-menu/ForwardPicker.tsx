import { useCallback, useMemo, useRef, useState } from 'react'
import { FlatList, StyleSheet, type TextInput, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { t, tp } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation, Message } from '@/messaging/messages/records'
import { useStrayLetters } from '@/platform/keyboard/strayLetters'
import { SearchField } from '@/ui/fields/SearchField'
import { FLOATING_ROOM, FloatingButton } from '@/ui/FloatingButton'
import { Icon } from '@/ui/Icon'
import { PanelTitle } from '@/ui/layers/PanelTitle'
import { SlidePanel } from '@/ui/layers/SlidePanel'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useTopOfFound } from '@/ui/useTopOfFound'
import { ChatPick } from './ChatPick'
import { copiesOf, forwardTargets } from './forwardRules'

const NONE: readonly Message[] = []

const listOf = (message: ForwardPickerProps['message']): readonly Message[] => {
  if (!message) return NONE
  return Array.isArray(message) ? message : [message as Message]
}

interface ForwardPickerProps {
  /** What is sent on; nothing keeps the panel hidden. */
  message: Message | readonly Message[] | null | undefined
  onClose: () => void
}

/** Chooses the chats that get a copy of the given messages. */
export function ForwardPicker({ message, onClose }: ForwardPickerProps) {
  const [ticked, setTicked] = useState<readonly number[]>([])
  const [typed, setTyped] = useState('')
  const messages = listOf(message)

  const toggle = useCallback(
    (id: number) => setTicked((ids) => (ids.includes(id) ? ids.filter((held) => held !== id) : [...ids, id])),
    [],
  )
  const reset = () => {
    setTicked([])
    setTyped('')
  }
  const send = () => {
    if (messages.length === 0 || ticked.length === 0) return
    for (const one of copiesOf(messages)) useChat.getState().forwardMessage(one, [...ticked])
    toast(tp('fwd.done', ticked.length), '\u21aa')
    onClose()
  }

  return (
    <SlidePanel
      visible={messages.length > 0}
      full
      onClose={onClose}
      onClosed={reset}
      header={<PickerHeader typed={typed} onType={setTyped} onClose={onClose} />}
    >
      <Targets typed={typed} ticked={ticked} onToggle={toggle} />
      {ticked.length > 0 && (
        <FloatingButton
          slides
          label={tp('fwd.send', ticked.length)}
          icon={<Icon name="send" size={18} color={colors.composerOnAccent} />}
          onPress={send}
        />
      )}
    </SlidePanel>
  )
}

interface PickerHeaderProps {
  typed: string
  onType: (text: string) => void
  onClose: () => void
}

function PickerHeader({ typed, onType, onClose }: PickerHeaderProps) {
  const search = useRef<TextInput>(null)
  useStrayLetters(search)
  return (
    <View style={styles.header}>
      <PanelTitle title={t('fwd.title')} onClose={onClose} />
      <SearchField field={search} value={typed} onChangeText={onType} placeholder={t('chats.searchPh')} />
    </View>
  )
}

const keyOf = ({ id }: Conversation) => String(id)

interface TargetsProps {
  typed: string
  ticked: readonly number[]
  onToggle: (id: number) => void
}

function Targets({ typed, ticked, onToggle }: TargetsProps) {
  const insets = useSafeAreaInsets()
  const conversations = useChat((state) => state.conversations)
  const list = useTopOfFound<FlatList<Conversation>>(typed)
  // A chat with news would go up, and bring another one under the finger.
  const [order] = useState(() => conversations.map(({ id }) => id))
  const rows = useMemo(() => forwardTargets(conversations, typed, order), [conversations, typed, order])
  const renderItem = useCallback(
    ({ item }: { item: Conversation }) => (
      <ChatPick conv={item} on={ticked.includes(item.id)} onToggle={onToggle} />
    ),
    [ticked, onToggle],
  )
  return (
    <FlatList
      ref={list}
      data={rows}
      renderItem={renderItem}
      keyExtractor={keyOf}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={12}
      contentContainerStyle={{ paddingBottom: FLOATING_ROOM + insets.bottom }}
      style={styles.list}
    />
  )
}

const styles = StyleSheet.create({
  header: { gap: 4, paddingHorizontal: 14, paddingBottom: 8 },
  list: { flex: 1 },
})
