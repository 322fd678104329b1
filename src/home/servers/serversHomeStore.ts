import { create } from 'zustand'
import type { ChannelVoiceState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { emit, getSocket, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { SessionOver } from '@/core/session/sessionGuard'
import { readId } from '@/core/unknownValues'
import { readOverview, type ServersOverview, type VoiceOwners } from './serverVoiceRules'

interface ServersHomeState {
  /** null until one has come. */
  overview: ServersOverview | null
  /** Epoch ms of the last one; 0 for none. */
  overviewAt: number
  overviewFailed: boolean
  /** As the events about voice tell it. */
  voiceServerOf: VoiceOwners
}

const START: ServersHomeState = { overview: null, overviewAt: 0, overviewFailed: false, voiceServerOf: {} }

/** What goes on in the user's servers, without opening them. */
export const useServersHome = create<ServersHomeState>()(() => START)

const FRESH_MS = 15_000

let inFlight: Promise<void> | null = null
/** Servers asked for their voices, each with the connection that asked. */
const asked = new Set<string>()

async function request(): Promise<void> {
  try {
    const overview = readOverview(await api.serversOverview())
    useServersHome.setState({ overview, overviewAt: Date.now(), overviewFailed: false })
  } catch (failure) {
    if (!(failure instanceof SessionOver)) useServersHome.setState({ overviewFailed: true })
  }
}

/** Never fails. */
export function loadOverview(): Promise<void> {
  if (inFlight) return inFlight
  const own = request().finally(() => {
    // Another user may have asked since.
    if (inFlight === own) inFlight = null
  })
  inFlight = own
  return own
}

/** The same, unless the last one is younger. */
export async function refreshOverview(maxAgeMs = FRESH_MS): Promise<void> {
  const { overviewAt } = useServersHome.getState()
  if (maxAgeMs === 0 || Math.abs(Date.now() - overviewAt) > maxAgeMs) await loadOverview()
}

/** Once for each server and connection. */
export function askForVoices(serverIds: readonly number[]): void {
  const socket = getSocket()
  if (!socket?.connected) return
  for (const serverId of serverIds) {
    const key = `${socket.id}:${serverId}`
    if (asked.has(key)) continue
    asked.add(key)
    emit('channel:voice:queryServer', { serverId })
  }
}

function learnOwners(states: readonly (Partial<ChannelVoiceState> | null)[], serverId: unknown): void {
  const { voiceServerOf } = useServersHome.getState()
  const pairs = states
    .map((state) => [readId(state?.channelId), readId(state?.serverId) || readId(serverId)] as const)
    .filter(([channel, owner]) => channel && owner && voiceServerOf[channel] !== owner)
  if (!pairs.length) return
  useServersHome.setState({ voiceServerOf: { ...voiceServerOf, ...Object.fromEntries(pairs) } })
}

registerSocketHandlers({
  'channel:voice:state': (state) => learnOwners([state], state.serverId),
  'channel:voice:serverState': ({ serverId, states }) => learnOwners(states, serverId),
})

followSession({
  end() {
    asked.clear()
    inFlight = null
    useServersHome.setState(START)
  },
})
