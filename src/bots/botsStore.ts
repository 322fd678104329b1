import { create } from 'zustand'
import { type LoadOptions, minuteCache } from '@/core/minuteCache'
import type { ChannelApp } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError, isPassing } from '@/core/service/apiError'
import { registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { succeeds } from '@/core/succeeds'
import { readId } from '@/core/unknownValues'
import { addNote, dropNote, type EphemeralNote, readNote } from '@/messaging/channels/channelNoteRules'
import { readChannelApps, readServerBots, type ServerBot } from './botRecords'

interface BotsState {
  /** Rises when a list may have changed: whoever shows one asks for it again. */
  rev: number
  /** By channel, the oldest first. */
  ephemeral: Record<number, EphemeralNote[]>
  /** By server; one without an entry is not known yet. */
  serverBots: Record<number, ServerBot[]>
  /** By channel. */
  channelApps: Record<number, ChannelApp[]>
}

const NOTHING = { ephemeral: {}, serverBots: {}, channelApps: {} }
const NO_NOTES: EphemeralNote[] = []

/** What is known of the bots in servers, and what they told this user alone. */
export const useBots = create<BotsState>()(() => ({ rev: 0, ...NOTHING }))

const { getState: get, setState: set } = useBots

const serverLists = minuteCache((id: number, reply: unknown) =>
  set({ serverBots: { ...get().serverBots, [id]: readServerBots(reply) } }),
)
const channelLists = minuteCache((id: number, reply: unknown) =>
  set({ channelApps: { ...get().channelApps, [id]: readChannelApps(reply) } }),
)
/** By channel; 0 when nobody said where it belongs. */
const serverOf = new Map<number, number>()

/** A refusal would only come again: who is refused a list has none. */
const orNone = (asking: Promise<unknown>): Promise<unknown> =>
  asking.catch((failure: unknown) => {
    if (failure instanceof ApiError && !isPassing(failure)) return null
    throw failure
  })

/** Never fails; true when the bots are known. */
export async function loadServerBots(serverId: number, options?: LoadOptions): Promise<boolean> {
  const id = readId(serverId)
  return id !== 0 && succeeds(serverLists.load(id, () => orNone(api.serverBots(id)), options))
}

/** The same for the commands of a channel's apps. */
export async function loadChannelCommands(
  channelId: number,
  serverId: number,
  options?: LoadOptions,
): Promise<boolean> {
  const id = readId(channelId)
  serverOf.set(id, readId(serverId))
  return id !== 0 && succeeds(channelLists.load(id, () => orNone(api.channelCommands(id)), options))
}

const changed = () => set({ rev: get().rev + 1 })

export function forgetServerBots(serverId: number): void {
  serverLists.forget((id) => id === serverId)
  changed()
}

export function forgetServerCommands(serverId: number): void {
  channelLists.forget((id) => !serverOf.get(id) || serverOf.get(id) === serverId)
  changed()
}

export const useEphemeral = (channelId: number): EphemeralNote[] =>
  useBots(({ ephemeral }) => ephemeral[channelId] ?? NO_NOTES)

export function addEphemeral(raw: unknown): void {
  const note = readNote(raw)
  if (!note) return
  const { ephemeral } = get()
  const notes = addNote(ephemeral[note.channelId] ?? NO_NOTES, note)
  set({ ephemeral: { ...ephemeral, [note.channelId]: notes } })
}

export function dismissEphemeral(channelId: number, id: string): void {
  const { ephemeral } = get()
  const notes = ephemeral[channelId]
  if (notes) set({ ephemeral: { ...ephemeral, [channelId]: dropNote(notes, id) } })
}

registerSocketHandlers({
  'bot:ephemeral': addEphemeral,
  'bot:ephemeral:gone': ({ channelId, id }) => dismissEphemeral(channelId, id),
  'bot:commands': ({ serverId }) => forgetServerCommands(serverId),
  'server:changed': ({ serverId, what }) => what === 'members' && forgetServerBots(serverId),
})
followSession({
  end() {
    serverLists.forget()
    channelLists.forget()
    set({ rev: get().rev + 1, ...NOTHING })
  },
})
