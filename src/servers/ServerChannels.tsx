import { createContext, memo, type ReactElement, use, useCallback, useEffect, useMemo, useState } from 'react'
import { type GestureResponderEvent, StyleSheet } from 'react-native'
import { useShallow } from 'zustand/react/shallow'
import { useRedrawWhenMuteEnds } from '@/alerts/muteTimers'
import { useCall, voiceChannelOf } from '@/calls/callStore'
import { later } from '@/core/later'
import type { Channel, ServerDetail, ServerSection, VoicePerson } from '@/core/protocol'
import { useChannels } from '@/messaging/channels/channelsStore'
import { canIn, P } from '@/messaging/channels/permissionRules'
import { isMuted } from '@/messaging/muteRules'
import { duration } from '@/ui/motion/motion'
import { useLatest } from '@/ui/useLatest'
import { useRefreshControl } from '@/ui/useRefreshControl'
import { group, type ListRow, listRows, ROW_HEIGHTS, withChanges } from './channelListRules'
import { ChannelRow } from './ChannelRow'
import { FixedRows } from './FixedRows'
import { SectionDivider } from './SectionDivider'
import { VoiceChannelRow } from './VoiceChannelRow'
import { VoicePersonRow } from './VoicePersonRow'

interface ChannelListActions {
  openChannel: (channel: Channel) => void
  personMenu: (person: VoicePerson, channel: Channel, event: GestureResponderEvent) => void
  /** Missing for those who may not manage channels. */
  manage?: {
    addChannel: (section: ServerSection) => void
    channelMenu: (channel: Channel, event: GestureResponderEvent) => void
    sectionMenu: (section: ServerSection, event: GestureResponderEvent) => void
  }
}

interface RowContext extends ChannelListActions {
  detail: ServerDetail
  serverMuted: boolean
  callChannelId: number | null
  collapsed: Readonly<Record<number, boolean>>
  toggle: (section: ServerSection) => void
}

const Context = createContext<RowContext | null>(null)

const Row = memo(function Row({ row }: { row: ListRow }) {
  const context = use(Context)
  if (!context) return null
  const { detail, serverMuted, callChannelId, collapsed, toggle, openChannel, personMenu, manage } = context
  switch (row.kind) {
    case 'section':
      return (
        <SectionDivider
          section={row.section}
          collapsed={Boolean(collapsed[row.section.id])}
          onToggle={toggle}
          onAdd={manage?.addChannel}
          onLongPress={manage?.sectionMenu}
        />
      )
    case 'channel':
      return (
        <ChannelRow
          channel={row.channel}
          serverMuted={serverMuted}
          onPress={openChannel}
          onLongPress={manage?.channelMenu}
        />
      )
    case 'voice':
      return (
        <VoiceChannelRow
          channel={row.channel}
          count={row.count}
          active={row.channel.id === callChannelId}
          locked={!canIn(detail, row.channel, P.CONNECT)}
          onPress={openChannel}
          onLongPress={manage?.channelMenu}
        />
      )
    case 'person':
      return (
        <VoicePersonRow
          person={row.person}
          channel={row.channel}
          change={row.change}
          onLongPress={personMenu}
        />
      )
  }
})

const renderRow = (row: ListRow) => <Row row={row} />
const keyOf = (row: ListRow) => row.key
const kindOf = (row: ListRow) => row.kind
const heightOf = (row: ListRow) => ROW_HEIGHTS[row.kind]

interface ServerChannelsProps extends ChannelListActions {
  detail: ServerDetail
  /** Above the channels. */
  header?: ReactElement
}

/** The channels of a server under their categories, with the people in its voice channels. */
export function ServerChannels({ detail, header, openChannel, personMenu, manage }: ServerChannelsProps) {
  const [collapsed, setCollapsed] = useState<Readonly<Record<number, boolean>>>({})
  const callChannelId = useCall(voiceChannelOf)
  const refreshControl = useRefreshControl(() => useChannels.getState().loadServer(detail.id))
  const voice = useVoiceOf(detail)
  const grouped = useMemo(() => group(detail.sections, detail.channels), [detail.sections, detail.channels])
  const rows = useChanging(useMemo(() => listRows(grouped, collapsed, voice), [grouped, collapsed, voice]))
  const toggle = useCallback(({ id }: ServerSection) => {
    setCollapsed((now) => ({ ...now, [id]: !now[id] }))
  }, [])
  useRedrawWhenMuteEnds(detail.mutedUntil)
  const serverMuted = isMuted(detail.mutedUntil)
  const context = useMemo(
    () => ({ detail, serverMuted, callChannelId, collapsed, toggle, openChannel, personMenu, manage }),
    [detail, serverMuted, callChannelId, collapsed, toggle, openChannel, personMenu, manage],
  )

  return (
    <Context value={context}>
      <FixedRows
        rows={rows}
        keyOf={keyOf}
        heightOf={heightOf}
        kindOf={kindOf}
        renderRow={renderRow}
        header={header}
        refreshControl={refreshControl}
        contentStyle={styles.content}
      />
    </Context>
  )
}

/** The people in this server's voice channels; those of others draw nothing here. */
function useVoiceOf({ channels }: ServerDetail): Record<number, VoicePerson[]> {
  const ids = useMemo(() => channels.filter(({ type }) => type === 'voice').map(({ id }) => id), [channels])
  return useChannels(
    useShallow(({ voice }) => Object.fromEntries(ids.flatMap((id) => (voice[id] ? [[id, voice[id]]] : [])))),
  )
}

/** The rows, with those who come and go among them for as long as that is seen. */
function useChanging(rows: ListRow[]): ListRow[] {
  const [settled, setSettled] = useState(rows)
  const settle = useLatest(() => setSettled(rows))
  // Messages change the rows too, in a busy server without a pause; only who comes and goes starts anew.
  const keys = useMemo(() => rows.map(({ key }) => key).join(), [rows])
  useEffect(() => later(duration.short, settle), [keys, settle])
  return useMemo(() => withChanges(settled, rows), [settled, rows])
}

const styles = StyleSheet.create({
  content: { paddingTop: 8, paddingBottom: 12 },
})
