import { useEffect, useState } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { replySnippet } from '@/chat/texts/replySnippet'
import { api } from '@/core/service/api'
import { langDir, writtenDir } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { readChannelMessage } from '@/messaging/channels/channelRecords'
import { withoutPin } from '@/messaging/channels/pinRules'
import { usePinRev } from '@/messaging/channels/pins'
import type { Message } from '@/messaging/messages/records'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { Sheet } from '@/ui/layers/Sheet'
import { LoadFailed } from '@/ui/LoadFailed'
import { PressRow } from '@/ui/PressRow'
import { EmptyText } from '@/ui/text/EmptyText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { requestChannelJump } from './pinJumps'
import { setPinned, useMayPin } from './usePinItems'

interface PinsSheetProps {
  visible: boolean
  serverId: number
  channelId: number
  onClose: () => void
}

/** The pinned messages of a channel; pressed, one is shown in its place. */
export function PinsSheet({ visible, serverId, channelId, onClose }: PinsSheetProps) {
  const { height } = useWindowDimensions()
  const mayPin = useMayPin(serverId, channelId)
  const { pins, failed, remove, forget, retry } = usePins(visible, channelId)
  const count = pins?.length ? ` (${localDigits(pins.length)})` : ''
  const unpin = async (pin: Message) => {
    if (await setPinned(channelId, pin.id, false)) remove(pin.id)
  }
  return (
    <Sheet visible={visible} onClose={onClose} onClosed={forget} dragToClose={false}>
      <View style={styles.title}>
        <Icon name="pin" size={16} color={colors.textSecondary} />
        <OneLine accessibilityRole="header" style={[styles.titleText, textAt('left', langDir())]}>
          {t('pins.title') + count}
        </OneLine>
      </View>
      {pins === null && <ActivityIndicator color={colors.accent} style={styles.waiting} />}
      {pins?.length === 0 &&
        (failed ? (
          <LoadFailed text={t('pins.loadFailed')} onRetry={retry} />
        ) : (
          <EmptyText>{t(mayPin ? 'pins.emptyMod' : 'pins.empty')}</EmptyText>
        ))}
      <ScrollView keyboardShouldPersistTaps="handled" style={{ maxHeight: Math.round(height * 0.6) }}>
        {pins?.map((pin) => (
          <PinRow
            key={pin.id}
            pin={pin}
            onPress={() => {
              onClose()
              requestChannelJump(channelId, pin.id)
            }}
            onUnpin={mayPin ? () => void unpin(pin) : undefined}
          />
        ))}
      </ScrollView>
    </Sheet>
  )
}

interface Pins {
  /** null until the first answer. */
  pins: Message[] | null
  failed: boolean
}

const NOTHING: Pins = { pins: null, failed: false }

/** Asks again at every change of the channel's pins, whoever made it. */
function usePins(visible: boolean, channelId: number) {
  const [state, setState] = useState(NOTHING)
  const [retries, setRetries] = useState(0)
  const rev = usePinRev((pins) => pins.rev[channelId] ?? 0)
  useEffect(() => {
    if (!visible) return
    let isWanted = true
    api.channelPins(channelId).then(
      (answer) => {
        const pins = answer.flatMap((pin) => readChannelMessage(pin, channelId) ?? [])
        if (isWanted) setState({ pins, failed: false })
      },
      () => isWanted && setState(({ pins }) => ({ pins: pins ?? [], failed: true })),
    )
    return () => {
      isWanted = false
    }
  }, [visible, channelId, rev, retries])
  return {
    ...state,
    remove: (id: number) => setState((now) => ({ ...now, pins: now.pins && withoutPin(now.pins, id) })),
    forget: () => setState(NOTHING),
    retry: () => {
      setState(NOTHING)
      setRetries(retries + 1)
    },
  }
}

interface PinRowProps {
  pin: Message
  onPress: () => void
  /** Missing for those who may not unpin. */
  onUnpin?: () => void
}

function PinRow({ pin, onPress, onUnpin }: PinRowProps) {
  const name = pin.senderName || pin.senderUsername || t('channel.unknownUser')
  const text = replySnippet(pin)
  return (
    <View style={styles.row}>
      <PressRow accessibilityRole="button" onPress={onPress} style={styles.pin}>
        <Avatar name={name} id={pin.senderId} uri={pin.senderAvatar} size={28} oneLetter textSize={12} />
        <View style={styles.words}>
          <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
          <WrittenText numberOfLines={3} side="left" style={styles.text}>
            {text}
          </WrittenText>
        </View>
      </PressRow>
      {onUnpin && (
        <IconButton
          icon="pin-off"
          label={t('pins.unpin')}
          size={16}
          color={colors.textSecondary}
          onPress={onUnpin}
          style={styles.unpin}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 12, paddingBottom: 8 },
  titleText: { ...textStyles.heading, flex: 1, color: colors.textHeading },
  waiting: { paddingVertical: 28 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingRight: 8 },
  pin: { flex: 1, minWidth: 0, flexDirection: 'row', gap: 11, padding: 10, borderRadius: 12 },
  words: { flex: 1, minWidth: 0 },
  name: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textHeading },
  text: { ...textStyles.note, color: colors.textSecondary },
  unpin: { width: 34, height: 34 },
})
