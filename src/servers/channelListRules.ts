import type { Channel, ServerSection, VoicePerson } from '@/core/protocol'

interface ChannelGroup {
  section: ServerSection
  channels: Channel[]
}

export const inOrder = <Part extends { position: number }>(parts: readonly Part[]): Part[] =>
  [...parts].sort((a, b) => (a.position || 0) - (b.position || 0))

/** The channels under their categories, and those without one. */
export function group(
  sections: readonly ServerSection[],
  channels: readonly Channel[],
): { grouped: ChannelGroup[]; orphans: Channel[] } {
  const grouped = inOrder(sections).map((section) => ({ section, channels: [] as Channel[] }))
  const bySection = new Map(grouped.map((entry) => [entry.section.id, entry.channels]))
  const orphans: Channel[] = []
  for (const channel of inOrder(channels)) {
    const home = channel.sectionId === null ? undefined : bySection.get(channel.sectionId)
    ;(home ?? orphans).push(channel)
  }
  return { grouped, orphans }
}

export type ListRow =
  | { kind: 'section'; key: string; section: ServerSection }
  | { kind: 'channel'; key: string; channel: Channel }
  | { kind: 'voice'; key: string; channel: Channel; count: number }
  | PersonRow

export interface PersonRow {
  kind: 'person'
  key: string
  channel: Channel
  person: VoicePerson
  /** Has just sat down, or has got up and fades. */
  change?: 'coming' | 'leaving'
}

/** One row a channel, category and person: a list draws only those on screen, however many there are. */
export function listRows(
  { grouped, orphans }: ReturnType<typeof group>,
  collapsed: Readonly<Record<number, boolean>>,
  voice: Readonly<Record<number, VoicePerson[]>>,
): ListRow[] {
  const rowsOf = (channel: Channel): ListRow[] => {
    if (channel.type !== 'voice') return [{ kind: 'channel', key: `c${channel.id}`, channel }]
    const people = voice[channel.id] ?? []
    return [
      { kind: 'voice', key: `c${channel.id}`, channel, count: people.length },
      ...people.map((person) => ({
        kind: 'person' as const,
        key: `p${channel.id}-${person.userId}`,
        channel,
        person,
      })),
    ]
  }
  return [
    ...orphans.flatMap(rowsOf),
    ...grouped.flatMap(({ section, channels }): ListRow[] => [
      { kind: 'section', key: `s${section.id}`, section },
      ...(collapsed[section.id] ? [] : channels.flatMap(rowsOf)),
    ]),
  ]
}

/** The new rows, in which people who have got up still stand and those who sat down are marked. */
export function withChanges(before: readonly ListRow[], after: ListRow[]): ListRow[] {
  const old = new Set(before.map(({ key }) => key))
  const now = new Set(after.map(({ key }) => key))
  const channelKey = ({ channel }: PersonRow) => `c${channel.id}`
  const leavers = new Map<string, ListRow[]>()
  before.forEach((row, place) => {
    if (row.kind !== 'person' || row.change === 'leaving' || now.has(row.key)) return
    // All of a folded category go at once.
    if (!now.has(channelKey(row))) return
    const behind = before.slice(0, place).findLast(({ key }) => now.has(key))?.key ?? ''
    leavers.set(behind, [...(leavers.get(behind) ?? []), { ...row, change: 'leaving' }])
  })
  const isNew = (row: ListRow) => row.kind === 'person' && !old.has(row.key) && old.has(channelKey(row))
  if (!leavers.size && !after.some(isNew)) return after
  return after.flatMap((row) => [
    isNew(row) ? ({ ...row, change: 'coming' } as PersonRow) : row,
    ...(leavers.get(row.key) ?? []),
  ])
}

export const ROW_HEIGHTS = { section: 42, channel: 40, voice: 40, person: 35 } as const
