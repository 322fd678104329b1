import { beforeEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { chatStatus } from './chatStatusRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))

const person = { isOnline: true, status: 'online' as const, lastSeen: null }
const chat = { isGroup: false, isSaved: false, readOnly: false, memberCount: 0, other: person }
const group = { ...chat, isGroup: true, memberCount: 5, other: null }

test.each([
  ['the official chat whoever types', { ...chat, readOnly: true }, ['Tavik'], 'Official Tavik account'],
  ['typing before presence', chat, ['Omid'], 'typing…'],
  ['names in a group', group, ['Omid', 'Mina'], '\u2068Omid\u2069 and \u2068Mina\u2069 are typing…'],
  ['members', group, [], '5 members'],
  [
    'typing on another device into the saved messages',
    { ...chat, isSaved: true, other: null },
    [],
    'Your personal notes and files',
  ],
  ['busy only while online', { ...chat, other: { ...person, status: 'busy' as const } }, [], 'Busy'],
  [
    'not busy once gone',
    { ...chat, other: { ...person, isOnline: false, status: 'busy' as const } },
    [],
    'Last seen: offline',
  ],
  ['nothing before the row is there', { ...chat, other: null }, [], undefined],
])('tells %s', (_, facts, typists, text) => expect(chatStatus(facts, typists)?.text).toBe(text))
