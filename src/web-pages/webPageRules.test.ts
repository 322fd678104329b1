import { expect, test } from 'vitest'
import {
  bareHost,
  bootBaseUrl,
  classifyUrl,
  gamesPathFromLink,
  normalizeGamesPath,
  parseUrl,
  rotatesIn,
} from './webPageRules'

const WEB = 'https://web.tavik.example'

test('addresses are compared in one form', () => {
  expect(parseUrl(' HTTPS://Me@WWW.Tavik.Example:443/Games/A?q=X#Y ')).toEqual({
    scheme: 'https',
    host: 'www.tavik.example',
    path: '/Games/A',
    search: '?q=X',
    hash: '#Y',
    origin: 'https://www.tavik.example',
  })
  expect(parseUrl('http://a.test:443')).toMatchObject({ host: 'a.test:443', path: '/' })
  for (const text of ['about:blank', 'javascript:alert(1)', '/games', null]) expect(parseUrl(text)).toBeNull()
  expect(['www.web.a', 'webs.a', 'meet.a:81'].map(bareHost)).toEqual(['web.a', 'webs.a', 'a:81'])
})

test.each([
  ['/games/abcdef', '/games/ABCDEF'],
  ['/games/abcdef/lobby', '/games/ABCDEF'],
  ['/games/ABCDEFG', null],
  ['/games/ABCDE1', null],
  ['/games).', '/games'],
  ['/GAMES/', '/games'],
  ['/arena/Snake-2', '/arena/snake-2'],
  ['/arena/', null],
  [`/arena/${'a'.repeat(33)}`, null],
  ['/chat/5', null],
  [undefined, null],
])('%s is the games path %s', (path, normal) => {
  expect(normalizeGamesPath(path)).toBe(normal)
})

test('only rooms and plainly named arenas turn with the phone', () => {
  const paths = ['/games/ABCDEF', '/arena/Snake', '/games/abcdef', '/arena/snake-2', '/games']
  expect(paths.map(rotatesIn)).toEqual([true, true, false, false, false])
})

test.each([
  ['about:srcdoc', { kind: 'local' }],
  ['intent://x/#Intent;end', { kind: 'blocked' }],
  ['data:text/html,x', { kind: 'blocked' }],
  ['javascript:alert(1)', { kind: 'blocked' }],
  ['https://evil.test/games', { kind: 'external', url: 'https://evil.test/games' }],
  ['https://tavik.example@evil.test/games', { kind: 'external' }],
  ['https://web.tavik.example.evil.test/games', { kind: 'external' }],
  ['https://evil.test\\@web.tavik.example/games', { kind: 'external' }],
  [`${WEB}/games?a=1#b`, { kind: 'games', url: `${WEB}/games?a=1#b`, sameOrigin: true }],
  ['http://meet.tavik.example/arena/x', { kind: 'games', url: `${WEB}/arena/x`, sameOrigin: false }],
  ['https://www.tavik.example/api/x', { kind: 'external', url: 'https://www.tavik.example/api/x' }],
  ['https://www.tavik.example/chat/5', { kind: 'app', path: '/chat/5' }],
])('%s', (address, kind) => {
  expect(classifyUrl(address, WEB)).toMatchObject(kind)
})

test('links to games are known on every host of the service', () => {
  expect(gamesPathFromLink('https://tavik.example/games/abcdef?x=1', WEB)).toBe('/games/ABCDEF')
  expect(gamesPathFromLink('https://other.test/games/abcdef', WEB)).toBeNull()
  expect(gamesPathFromLink('ftp://tavik.example/games', WEB)).toBeNull()
  expect(bootBaseUrl(`${WEB}//`)).toBe(`${WEB}/games/?tavik-app`)
})
