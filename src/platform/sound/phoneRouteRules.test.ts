import { expect, test } from 'vitest'
import { newHeadset, readRoutes } from './phoneRouteRules'

const routes = (...devices: string[]) => readRoutes({ availableAudioDeviceList: JSON.stringify(devices) })
const bare = routes('SPEAKER_PHONE', 'EARPIECE')
const withBluetooth = routes('SPEAKER_PHONE', 'BLUETOOTH', 'EARPIECE')

test.each([
  ['one that joins', bare, withBluetooth, 'bluetooth'],
  ['the second of two', withBluetooth, routes('BLUETOOTH', 'WIRED_HEADSET'), 'wired'],
  ['one that was there', withBluetooth, withBluetooth, undefined],
  ['one that leaves', withBluetooth, bare, undefined],
  ['one that is told of first', routes(), withBluetooth, undefined],
])('the sound of a call follows a headset: %s', (_, before, now, taken) => {
  expect(newHeadset(before, now)).toBe(taken)
})
