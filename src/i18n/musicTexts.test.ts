import { beforeEach, expect, it } from 'vitest'
import { isolate } from './direction'
import { useLangStore } from './langState'
import { fillCard, musicNoticeText } from './musicTexts'

beforeEach(() => useLangStore.setState({ lang: 'fa' }))

it('fills a card, whatever the bot sends', () => {
  const values = { title: 'Sky', time: '2:05', n: 3, word: '12', gone: null }
  expect(fillCard('{title}|{time}|{n}|{word}|{gone}|{never}', values)).toBe(
    `${isolate('Sky')}|۲:۰۵|۳|${isolate('12')}||`,
  )
})

it('words the reason why a song did not play', () => {
  useLangStore.setState({ lang: 'en' })
  const told = (reason: string) => musicNoticeText('play_failed', { title: 'Sky', reason })
  expect(told('timeout')).toBe(`Could not play ${isolate('Sky')} (${isolate('took too long')}); next song.`)
  expect(told('blocked')).toContain(isolate('blocked'))
  expect(musicNoticeText('new_notice')).toBeNull()
})
