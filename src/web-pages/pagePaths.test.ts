import { expect, test } from 'vitest'
import { classifyShopUrl, normalizeShopPath } from './shopRules'
import { classifyWorldUrl, convRoom, normalizeWorldPath } from './world/worldRules'

const SITE = 'https://web.tavik.example'

test.each([
  ['/shop/?tab=mine', '/shop?tab=mine'],
  ['/shop/Frames_2/', '/shop/Frames_2'],
  ['/shop?tab=Mine', null],
  ['/Shop', null],
  ['/shop/a/b', null],
  ['/pay/x', null],
  [undefined, null],
])('the shop opens %s as %s', (path, opened) => {
  expect(normalizeShopPath(path)).toBe(opened)
})

test.each([
  ['/world/7/', '/world/7'],
  ['/world/-42', '/world/-42'],
  ['/world/007', null],
  ['/world/0', null],
  ['/world/1234567890123', null],
  ['/world/7?x', null],
])('the world opens %s as %s', (path, opened) => {
  expect(normalizeWorldPath(path)).toBe(opened)
})

test.each([
  [42, -42],
  ['42', -42],
  ['x', 0],
  [undefined, 0],
])('the room of chat %j is %i', (chat, room) => {
  expect(convRoom(chat)).toBe(room)
})

test.each([
  [classifyShopUrl, `${SITE}/pay/checkout`, 'games'],
  [classifyShopUrl, `${SITE}/shop/?tavik-app`, 'games'],
  [classifyShopUrl, `${SITE}/chat/5`, 'app'],
  [classifyShopUrl, 'https://bank.example/pay/1', 'external'],
  [classifyShopUrl, 'javascript:alert(1)', 'blocked'],
  [classifyWorldUrl, `${SITE}/world/?tavik-app`, 'games'],
  [classifyWorldUrl, `${SITE}/world/`, 'games'],
  [classifyWorldUrl, 'intent://scan/#Intent;end', 'blocked'],
])('%o takes %s for "%s"', (classify, url, kind) => {
  expect(classify(url, SITE).kind).toBe(kind)
})
