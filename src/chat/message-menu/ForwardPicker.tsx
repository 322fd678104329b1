import { useCallback, useMemo, useState } from 'react'
import { FlatList, StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { langDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation, Message } from '@/messaging/messages/records'
import { Icon } from '@/ui/Icon'
import { SlidePanel } from '@/ui/layers/SlidePanel'
import { entering, exiting } from '@/ui/layoutMotion'
import { duration, easing } from '@/ui/motion'
import { Moving } from '@/ui/Moving'
import { PressScale } from '@/ui/PressScale'
import { SearchField } from '@/ui/SearchField'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { ChatPick } from './ChatPick'
import { forwardTargets } from './forwardRules'

const SEND_HEIGHT = 50
const SEND_GAP = 20

const sendIn = entering({
  y: { from: SEND_HEIGHT + 2 * SEND_GAP, to: 0, run: { duration: duration.base, easing: easing.outQuint } },
})
const sendOut = exiting({
  y: { from: 0, to: SEND_HEIGHT + 2 * SEND_GAP, run: { duration: duration.fast, easing: easing.accel } },
})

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
    for (const one of messages) useChat.getState().forwardMessage(one, [...ticked])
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
      <SendButton count={ticked.length} onPress={send} />
    </SlidePanel>
  )
}

interface PickerHeaderProps {
  typed: string
  onType: (text: string) => void
  onClose: () => void
}

function PickerHeader({ typed, onType, onClose }: PickerHeaderProps) {
  return (
    <View style={styles.header}>
      <View style={styles.titleBar}>
        <PressScale
          accessibilityRole="button"
          accessibilityLabel={t('common.close')}
          onPress={onClose}
          style={styles.close}
        >
          <Icon name="close" size={20} color={colors.textSecondary} />
        </PressScale>
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, textAt('left', langDir())]}>
          {t('fwd.title')}
        </Text>
      </View>
      <SearchField value={typed} onChangeText={onType} placeholder={t('chats.searchPh')} />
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
  const rows = useMemo(() => forwardTargets(conversations, typed), [conversations, typed])
  const renderItem = useCallback(
    ({ item }: { item: Conversation }) => (
      <ChatPick conv={item} on={ticked.includes(item.id)} onToggle={onToggle} />
    ),
    [ticked, onToggle],
  )
  return (
    <FlatList
      data={rows}
      renderItem={renderItem}
      keyExtractor={keyOf}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={12}
      contentContainerStyle={{ paddingBottom: 100 + insets.bottom }}
      style={styles.list}
    />
  )
}

function SendButton({ count, onPress }: { count: number; onPress: () => void }) {
  const insets = useSafeAreaInsets()
  if (count === 0) return null
  return (
    <Moving
      entering={sendIn}
      exiting={sendOut}
      style={[styles.sendPlace, { bottom: SEND_GAP + insets.bottom }]}
    >
      <PressScale accessibilityRole="button" onPress={onPress} style={styles.send}>
        <Icon name="send" size={18} color={colors.composerOnAccent} />
        <Text numberOfLines={1} style={styles.sendText}>
          {tp('fwd.send', count)}
        </Text>
      </PressScale>
    </Moving>
  )
}

const styles = StyleSheet.create({
  header: { gap: 4, paddingHorizontal: 14, paddingBottom: 8 },
  titleBar: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 44 },
  close: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  title: { flex: 1, color: colors.textHeading, fontFamily: fonts.bold, fontSize: 16.5 },
  list: { flex: 1 },
  sendPlace: { position: 'absolute', left: SEND_GAP, right: SEND_GAP },
  send: {
    height: SEND_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 14,
    backgroundColor: colors.accent,
  },
  sendText: { color: colors.composerOnAccent, fontFamily: fonts.bold, fontSize: 15 },
})
