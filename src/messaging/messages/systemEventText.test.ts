import { beforeEach, describe, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { textTables } from '@/i18n/textTables'
import { systemEventText, typingLabel, welcomeTemplate } from './systemEventText'

const speak = (lang: 'fa' | 'en') => useLangStore.setState({ lang })
const named = (name: string) => `\u2068${name}\u2069`

beforeEach(() => speak('en'))

it.each([
  [[], ''],
  [['Ali'], '\u2068Ali\u2069 is typing…'],
  [['Ali', 'Sara'], '\u2068Ali\u2069 and \u2068Sara\u2069 are typing…'],
  [['a', 'b', 'c', 'd'], '4 people are typing…'],
])('tells who types: %j', (names, text) => expect(typingLabel(names)).toBe(text))

it.each([
  [6, 1],
  [-6, 1],
  [7, 2],
  [NaN, 1],
])('welcomes message %i with line %i', (id, line) => {
  expect(welcomeTemplate(id)).toBe(textTables[`srv.welcome${line}` as 'srv.welcome1'].en)
})

describe('calls', () => {
  it.each([
    [{ event: 'call_started', callType: 'video' }, `Video call started · ${named('Ali')}`],
    [{ event: 'call_missed' }, `Missed call · ${named('Ali')}`],
    [{ event: 'call_ended', duration: 3725 }, 'Call ended (1:02:05)'],
    [{ event: 'call_ended', duration: '65' }, 'Call ended (1:05)'],
    [{ event: 'call_ended' }, 'Call ended (0:00)'],
    [{ event: 'new' }, 'Call activity'],
    [{}, 'Call activity'],
  ])('%j', (record, text) => expect(systemEventText(JSON.stringify(record), 'Ali').text).toBe(text))

  it('survive a broken record', () => {
    expect(systemEventText('{"event":')).toEqual({ text: 'Call activity', kind: 'text' })
  })
})

describe('notices in groups', () => {
  const ali = named('علی\u200cرضا')
  const sara = named('سارا')

  it.each([
    ['گروه "" ایجاد شد', `Group "${named('')}" was created`],
    [`${ali} نام گروه را به «کوه» تغییر داد`, `${ali} renamed the group to "${named('کوه')}"`],
    [`${ali}، ${sara} را به گروه اضافه کرد`, `${ali} added ${sara} to the group`],
    [`${sara} به گروه اضافه شد`, `${sara} was added to the group`],
    ['سارا گروه را ترک کرد', `${sara} left the group`],
    ['\u202eسارا\u2066 گروه را ترک کرد', `${sara} left the group`],
  ])('%s', (notice, text) => expect(systemEventText(notice).text).toBe(text))

  it('stay as written when no form fits, and in Persian', () => {
    expect(systemEventText('چیز دیگری').text).toBe('چیز دیگری')
    speak('fa')
    expect(systemEventText('سارا گروه را ترک کرد').text).toBe('سارا گروه را ترک کرد')
  })
})
