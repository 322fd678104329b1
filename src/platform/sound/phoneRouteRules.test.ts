import { expect, test } from 'vitest'
import { isSoundTaken, newHeadset, readRoutes } from './phoneRouteRules'

const routes = (...devices: string[]) => readRoutes({ availableAudioDeviceList: JSON.stringify(devices) })
const bare = routes('SPEAKER_PHONE', 'EARPIECE')
const withBluetooth = routes('SPEAKER_PHONE', 'BLUETOOTH', 'EARPIECE')

test.each([
  ['one that joins', bare, withBluetooth, 'bluetooth'],
  ['the second of two', withBluetooth, routes('BLUETOOTH', 'WIRED_HEADSET'), 'wired'],
  ['one that was there', withBluetooth, withBluetooth, undefined],
  ['one that leaves', withBluetooth, bare, undefined],
  ['one that was there before the call', routes(), withBluetooth, 'bluetooth'],
])('the sound of a call follows a headset: %s', (_, before, now, taken) => {
  expect(newHeadset(before, now)).toBe(taken)
})

test('only what gives the sound back interrupts a call', () => {
  const taken = ['LOSS', 'LOSS_TRANSIENT', 'LOSS_TRANSIENT_CAN_DUCK', 'GAIN'].filter((change) =>
    isSoundTaken(`AUDIOFOCUS_${change}`),
  )
  expect(taken).toEqual(['LOSS_TRANSIENT'])
})
