import { afterEach, expect, it, vi } from 'vitest'
import type { Badges, WornState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { connect, later, signIn, signOut, tell } from '@/messaging/testService'
import { useContacts } from './contactsStore'
import { useShop } from './shopItems'
import { useBadges } from './userTags'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
})

it('news of people outlasts an answer that was asked for before it', async () => {
  vi.spyOn(api, 'shopState').mockResolvedValue({ visible: true })
  vi.spyOn(api.contacts, 'list').mockResolvedValue({ contacts: [], notOnTavik: 0 })
  vi.spyOn(api.contacts, 'syncState').mockResolvedValue({ on: true, digest: null })
  const asked = vi.spyOn(api, 'friendNicknames').mockResolvedValue({})
  signIn()
  const [badges, worn, nicknames] = [later<Badges>(), later<WornState>(), later<Record<string, string>>()]
  vi.spyOn(api, 'badges').mockReturnValue(badges.answer)
  vi.spyOn(api, 'shopWorn').mockReturnValue(worn.answer)
  asked.mockReturnValue(nicknames.answer)
  connect()
  void useContacts.getState().load()
  tell('badges:changed', { userId: 2, badges: ['plus'] })
  tell('shop:worn', { userId: 2, worn: null, items: {} })
  tell('nickname:changed', { userId: 2, nickname: 'New' })
  badges.resolve({ badges: { 2: ['admin'], 3: ['admin'] }, defs: [] })
  worn.resolve({ worn: { 2: { d: 1 }, 3: { d: 1 } }, items: {} })
  nicknames.resolve({ 2: 'Old', 3: 'Other' })
  await vi.waitFor(() => expect(useContacts.getState().nicknames).toEqual({ 2: 'New', 3: 'Other' }))
  expect(useBadges.getState().holders).toEqual({ 2: ['plus'], 3: ['admin'] })
  expect(useShop.getState().worn).toEqual({ 3: { d: 1 } })
})
