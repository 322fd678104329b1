import { describe, expect, it } from 'vitest'
import {
  channelMessageAlerts,
  chatMessageAlerts,
  createNotifyOnce,
  isCallStartLine,
  mentionAlerts,
  planAlert,
} from './alertRules'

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
