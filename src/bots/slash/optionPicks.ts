import { useCallback, useEffect, useMemo, useState } from 'react'
import { minuteCache } from '@/core/minuteCache'
import type { AppCommand, AppOption, ServerMember } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isolateLtr } from '@/i18n/direction'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { readersOrder } from '@/messaging/people/persianOrder'

export interface Pick {
  id: string | number
  label: string
}

export interface Picks {
  list: readonly Pick[]
  loading: boolean
  /** Asks for a list that did not come. */
  load?: () => void
}

const MOST_MEMBERS = 1000
const byName = readersOrder()
const cache = minuteCache<string, readonly Pick[]>()
const NOTHING: readonly Pick[] = []

function memberPicks(members: readonly ServerMember[]): Pick[] {
  return members
    .filter(({ username, isBot }) => username && !isBot)
    .slice(0, MOST_MEMBERS)
    .map(({ userId, username, nickname, displayName }) => ({
      id: userId,
      label: `${nickname || displayName || username} (${isolateLtr(`@${username}`)})`,
    }))
    .sort((a, b) => byName(a.label, b.label))
}

function useMemberPicks(serverId: number, isNeeded: boolean): Picks {
  const myId = useChat((state) => state.user?.id ?? null)
  const key = isNeeded && myId ? `${myId}:${serverId}` : null
  const [list, setList] = useState<readonly Pick[] | 'loading' | 'failed'>('loading')
  const load = useCallback(() => {
    if (!key) return
    setList('loading')
    cache
      .load(key, async () => memberPicks(await api.serverMembers(serverId)))
      .then(setList, () => setList('failed'))
  }, [key, serverId])
  useEffect(load, [load])
  if (typeof list !== 'string') return { list, loading: false }
  return { list: NOTHING, loading: key !== null && list === 'loading', load }
}

/** What the options of a command can be picked from; null for those that are typed or switched. */
export function useOptionPicks(serverId: number, { options = [] }: AppCommand) {
  const isAsked = (type: AppOption['type']) =>
    options.some((option) => option.type === type && !option.choices?.length)
  const members = useMemberPicks(serverId, isAsked('user'))
  const detail = useChannels((state) => state.details[serverId])
  const channels = useMemo(
    () =>
      (detail?.channels ?? []).map(({ id, name, type }) => ({
        id,
        label: `${type === 'voice' ? '🔊' : '#'} ${name}`,
      })),
    [detail],
  )
  const roles = useMemo(
    () =>
      (detail?.roles ?? [])
        .filter(({ isDefault }) => !isDefault)
        .map(({ id, name }) => ({ id, label: name })),
    [detail],
  )
  return ({ type, choices }: AppOption): Picks | null => {
    if (choices?.length) {
      return { list: choices.map(({ name, value }) => ({ id: value, label: name })), loading: false }
    }
    if (type === 'user') return members
    if (type === 'channel') return { list: channels, loading: false }
    return type === 'role' ? { list: roles, loading: false } : null
  }
}
