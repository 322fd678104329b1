import { useEffect, useMemo, useReducer, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { mutedEntries, type MuteEntry, serversMissingChannelNames } from '@/alerts/mutedListRules'
import { useWhenMuteEnds } from '@/alerts/muteTimers'
import { unmute } from '@/alerts/unmute'
import { Avatar } from '@/avatars/Avatar'
import { serviceNow } from '@/core/serviceTime'
import { isolate } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { muteHint, nextMuteEnd } from '@/messaging/muteRules'
import { Icon } from '@/ui/Icon'
import { swapOut } from '@/ui/motion/chatAnim'
import { rowLayout } from '@/ui/motion/layoutMotion'
import { Moving, MotionScope } from '@/ui/motion/Moving'
import { RowButton } from '@/ui/RowButton'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { EntryRow, EntryTile } from '../kit/EntryRow'

const KINDS: Record<MuteEntry['kind'], { label: TextKey; done: TextKey }> = {
  conv: { label: 'settings.mutedKindConv', done: 'settings.unmutedConv' },
  server: { label: 'settings.mutedKindServer', done: 'settings.unmutedServer' },
  channel: { label: 'settings.mutedKindChannel', done: 'settings.unmutedChannel' },
}

const keyOf = ({ kind, id }: MuteEntry) => `${kind}:${id}`

/** The time against which mutes are judged; it moves on when the next of them ends. */
function useMutes(): { entries: MuteEntry[]; now: number } {
  const [now, moveOn] = useReducer(serviceNow, 0, serviceNow)
  const conversations = useChat((state) => state.conversations)
  const servers = useChannels((state) => state.servers)
  const details = useChannels((state) => state.details)
  const entries = useMemo(
    () => mutedEntries(conversations, servers, details, now),
    [conversations, servers, details, now],
  )
  const end = nextMuteEnd(entries, now)
  useWhenMuteEnds(end, moveOn)

  const nameless = serversMissingChannelNames(servers, details, now).join()
  useEffect(() => {
    for (const id of nameless.split(',').filter(Boolean)) {
      void useChannels.getState().loadServer(Number(id), { quiet: true })
    }
  }, [nameless])
  return { entries, now }
}

interface MutedRowProps {
  entry: MuteEntry
  now: number
  busy: boolean
  isLocked: boolean
  onUnmute: () => void
}

function MutedRow({ entry, now, busy, isLocked, onUnmute }: MutedRowProps) {
  const { kind, id, title, context, avatar, mutedUntil } = entry
  const hint = [t(KINDS[kind].label), context, muteHint(mutedUntil, now)].filter(Boolean).join(' · ')
  return (
    <EntryRow
      mark={
        kind === 'channel' ? (
          <EntryTile>
            <Text style={styles.hash}>#</Text>
          </EntryTile>
        ) : (
          <Avatar name={title} id={id} uri={avatar} size="sm" />
        )
      }
      name={title}
      note={hint}
    >
      <RowButton
        text={t('settings.unmute')}
        label={t('settings.unmuteName', { name: isolate(title) })}
        busy={busy}
        disabled={isLocked}
        onPress={onUnmute}
      />
    </EntryRow>
  )
}

/** Every chat, server and channel that is muted now. */
export function MutedList() {
  const { entries, now } = useMutes()
  const [busy, setBusy] = useState<string | null>(null)
  useEffect(() => {
    useChat
      .getState()
      .fetchConversations()
      .catch(() => {})
    useChannels
      .getState()
      .loadServers()
      .catch(() => {})
  }, [])

  async function end(entry: MuteEntry): Promise<void> {
    setBusy(keyOf(entry))
    await tellOutcome(unmute(entry), {
      done: t(KINDS[entry.kind].done),
      icon: '🔔',
      failed: t('settings.unmuteFailed'),
    })
    setBusy(null)
  }

  if (entries.length === 0) {
    return (
      <View style={[styles.empty, readingRow()]}>
        <Icon name="bell-off" size={20} color={colors.textMuted} />
        <AppText style={styles.hint}>{t('settings.mutedEmpty')}</AppText>
      </View>
    )
  }
  return (
    <MotionScope>
      {entries.map((entry) => (
        <Moving key={keyOf(entry)} layout={rowLayout} exiting={swapOut}>
          <MutedRow
            entry={entry}
            now={now}
            busy={busy === keyOf(entry)}
            isLocked={busy !== null}
            onUnmute={() => void end(entry)}
          />
        </Moving>
      ))}
    </MotionScope>
  )
}

const styles = StyleSheet.create({
  hash: { ...textStyles.title, color: colors.textSecondary },
  hint: { ...textStyles.note, color: colors.textMuted },
  empty: { alignItems: 'center', gap: 10, padding: 16 },
})
