import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/core/service/api'
import { ApiError, networkError } from '@/core/service/apiError'
import { useLangStore } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { links } from '@/platform/otherApps/links'
import { useToast } from '@/ui/toast/toast'
import { inviteFlow } from './inviteFlow'

const PHONE = '+989121234567'
const OWN_NUMBER = new ApiError('این شماره‌ی خودت است.', 400, 'own_number')

beforeEach(() => {
  useLangStore.setState({ lang: 'en' })
  vi.spyOn(api.invites, 'create').mockResolvedValue()
  vi.spyOn(links, 'open').mockResolvedValue()
  useToast.getState().hide()
})
afterEach(() => vi.restoreAllMocks())

it('writes to the number as it is, in words that survive the way', async () => {
  expect(await inviteFlow(PHONE)).toBe(true)
  const [[address = ''] = []] = vi.mocked(links.open).mock.calls
  expect(address).toMatch(/^sms:\+989121234567\?body=Hi!%20I%20invited/)
  expect(address).toContain('https%3A%2F%2F')
})

it.each([
  ['a refusal', OWN_NUMBER, 'contacts.err.ownNumber'],
  ['a lost connection', networkError(), 'contacts.inviteFailed'],
] as const)('writes nothing after %s', async (_, failure, said) => {
  vi.mocked(api.invites.create).mockRejectedValue(failure)
  expect(await inviteFlow(PHONE)).toBe(false)
  expect(links.open).not.toHaveBeenCalled()
  expect(useToast.getState().message).toBe(t(said))
})

it('counts without an app for messages, and says so', async () => {
  vi.mocked(links.open).mockRejectedValue(new Error('none'))
  expect(await inviteFlow(PHONE)).toBe(true)
  expect(useToast.getState().message).toBe(t('contacts.smsFailed'))
})
