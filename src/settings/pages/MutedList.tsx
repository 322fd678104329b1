import { useEffect, useMemo, useState } from 'react'
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native'
import {
  type MuteEntry,
  mutedEntries,
  muteHint,
  nextMuteEnd,
  serversMissingChannelNames,
} from '@/alerts/alertRules'
import { unmute } from '@/alerts/muting'
import { Avatar } from '@/avatars/Avatar'
import { msBeyond } from '@/home/useRedrawWhenMuteEnds'
import { dirStyle, isolate, langDir, writtenDir } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { swapOut } from '@/ui/motion/chatAnim'
import { rowLayout } from '@/ui/motion/layoutMotion'
import { Moving, MotionScope } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'

const KINDS: Record<MuteEntry['kind'], { label: TextKey; done: TextKey }> = {
  conv: { label: 'settings.mutedKindConv', done: 'settings.unmutedConv' },
  server: { label: 'settings.mutedKindServer', done: 'settings.unmutedServer' },
  channel: { label: 'settings.mutedKindChannel', done: 'settings.unmutedChannel' },
}

const keyOf = ({ kind, id }: MuteEntry) => `${kind}:${id}`

/** The time against which mutes are judged; it moves on when the next of them ends. */
function useMutes(): { entries: MuteEntry[]; now: number } {
  const [now, setNow] = useState(Date.now)
  const conversations = useChat((state) => state.conversations)
  const servers = useChannels((state) => state.servers)
  const details = useChannels((state) => state.details)
  const entries = useMemo(
    () => mutedEntries(conversations, servers, details, now),
    [conversations, servers, details, now],
  )
  const end = nextMuteEnd(entries, now)
  useEffect(() => {
    if (end === Infinity) return
    const timer = setTimeout(() => setNow(Date.now()), msBeyond(end))
    return () => clearTimeout(timer)
  }, [end])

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
    <View style={styles.row}>
      {kind === 'channel' ? (
        <View style={styles.tile}>
          <Text style={styles.hash}>#</Text>
        </View>
      ) : (
        <Avatar name={title} id={id} uri={avatar} size="sm" />
      )}
      <View style={styles.texts}>
        <OneLine style={[styles.title, textAt('left', writtenDir(title))]}>{title}</OneLine>
        <Text numberOfLines={2} style={[styles.hint, textAt('left', langDir())]}>
          {hint}
        </Text>
      </View>
      <PressScale
        accessibilityRole="button"
        accessibilityLabel={t('settings.unmuteName', { name: isolate(title) })}
        disabled={isLocked}
        onPress={onUnmute}
        style={[styles.button, isLocked && !busy && styles.waiting]}
      >
        {busy ? (
          <ActivityIndicator size="small" color={colors.accent} />
        ) : (
          <Text style={[styles.buttonText, dirStyle(langDir())]}>{t('settings.unmute')}</Text>
        )}
      </PressScale>
    </View>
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
      <View style={styles.empty}>
        <Icon name="bell-off" size={20} color={colors.textMuted} />
        <Text style={[styles.hint, dirStyle(langDir())]}>{t('settings.mutedEmpty')}</Text>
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
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  tile: {
    width: 36,
    height: 36,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.bgTertiary,
  },
  hash: { ...textStyles.title, color: colors.textSecondary },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  title: { ...textStyles.label, color: colors.textPrimary },
  hint: { ...textStyles.note, color: colors.textMuted },
  button: {
    minWidth: 76,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: colors.accentSoft,
  },
  waiting: { opacity: 0.5 },
  buttonText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.accent },
  empty: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 16 },
})
