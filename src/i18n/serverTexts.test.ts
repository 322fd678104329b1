import { expect, it } from 'vitest'
import { useLangStore } from './langState'
import { muteLengthText, SERVER_MUTE_MINUTES } from './serverTexts'

it('tells the length of a mute in its largest unit', () => {
  useLangStore.setState({ lang: 'en' })
  expect(SERVER_MUTE_MINUTES.slice(0, 3).map(muteLengthText)).toEqual([
    'For 15 Minutes',
    'For 1 Hour',
    'For 3 Hours',
  ])
})
