import { beforeEach, describe, expect, it } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { nowUtcString } from '@/i18n/format'
import { useLangStore } from '@/i18n/language'
import { aConversation } from '@/messaging/testRecords'
import {
  channelMessageAlerts,
  chatMessageAlerts,
  createNotifyOnce,
  isCallStartLine,
  mentionAlerts,
  mutedEntries,
  muteHint,
  nextMuteEnd,
  planAlert,
  serversMissingChannelNames,
} from './alertRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))

describe('an alert', () => {
  const calm = { isOwn: false, busy: false, onScreen: false, inCall: false }
  const chat = { ...calm, muted: false, callStart: false }
  const channel = { ...calm, light: false, channelMuted: false, serverMuted: false }

  it('sounds only when nothing speaks against it', () => {
    expect([chatMessageAlerts(chat), channelMessageAlerts(channel), mentionAlerts(calm)]).toEqual([
      true,
      true,
      true,
    ])
    for (const reason of Object.keys(chat)) expect(chatMessageAlerts({ ...chat, [reason]: true })).toBe(false)
    for (const reason of Object.keys(channel)) {
      expect(channelMessageAlerts({ ...channel, [reason]: true })).toBe(false)
    }
  })

  it('comes at most every 600 ms, in the ways that are switched on', () => {
    const both = { messageSound: true, messageVibrate: true }
    expect(planAlert(both, 10_500, 10_000)).toBeNull()
    expect(planAlert(both, 10_600, 10_000)).toEqual({ sound: true, vibrate: true, at: 10_600 })
    expect(planAlert({ ...both, messageSound: false }, 10_600, 0)).toMatchObject({
      sound: false,
      vibrate: true,
    })
    expect(planAlert({ messageSound: false, messageVibrate: false }, 10_600, 0)).toBeNull()
  })

  it('comes once for a message and its mention', () => {
    const isFirst = createNotifyOnce(2)
    expect([1, 1, 2, 3, 1, 0, 0].map(isFirst)).toEqual([true, false, true, true, true, true, true])
  })

  it('leaves a starting call to its ring', () => {
    const line = (event: string) => JSON.stringify({ event })
    expect(isCallStartLine('system', line('call_started'))).toBe(true)
    expect(isCallStartLine('system', line('call_ended'))).toBe(false)
    expect(isCallStartLine('text', line('call_started'))).toBe(false)
  })
})

describe('mutes', () => {
  // Noon of the device, so that the day does not turn in any zone.
  const now = new Date(2025, 0, 1, 12).getTime()
  const inHours = (hours: number) => nowUtcString(now + hours * 3_600_000)
  const server = (id: number, more: Partial<Server>) =>
    ({ id, name: `Server ${id}`, icon: null, mutedUntil: null, mutedChannels: {}, ...more }) as Server

  it('are listed as chats, servers and channels, each by name, until they end', () => {
    const chats = [
      aConversation({ id: 1, name: 'Zoe', mutedUntil: 'forever' }),
      aConversation({ id: 2, name: 'Ali', mutedUntil: inHours(1) }),
      aConversation({ id: 3, name: 'Past', mutedUntil: inHours(-1) }),
    ]
    const servers = [
      server(4, { mutedUntil: 'forever', mutedChannels: { 40: inHours(2), 41: inHours(-2) } }),
      server(5, { mutedChannels: { 50: 'forever' } }),
    ]
    const channels = [{ id: 50, name: 'news', mutedUntil: 'forever' }] as Channel[]
    const details = { 5: { ...server(5, {}), channels } as ServerDetail }
    const shown = mutedEntries(chats, servers, details, now)
    expect(shown.map(({ title, context }) => [title, context])).toEqual([
      ['Ali', null],
      ['Zoe', null],
      ['Server 4', null],
      ['#…', 'Server 4'],
      ['#news', 'Server 5'],
    ])
    expect(serversMissingChannelNames(servers, details, now)).toEqual([4])
    expect(nextMuteEnd(chats, now)).toBe(now + 3_600_000)
    expect(nextMuteEnd([{ mutedUntil: 'forever' }], now)).toBe(Infinity)
  })

  it.each([
    [inHours(-1), ''],
    ['forever', 'Muted'],
    [inHours(3), '15:00'],
    [inHours(20), 'tomorrow'],
  ])('until %s read "%s"', (mute, words) => {
    const hint = muteHint(mute, now)
    expect(words ? hint : !hint).toBeTruthy()
    expect(hint).toContain(words)
  })
})
