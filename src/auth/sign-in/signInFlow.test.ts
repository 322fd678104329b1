import { expect, it } from 'vitest'
import { formOf, signInFlow, type SignInEvent, startOfFlow } from './signInFlow'

const byText = { ready: true, sms: true }
const after = (events: SignInEvent[], prefill: string | null = null) =>
  events.reduce(signInFlow, startOfFlow(prefill))

it('begins with the number where codes can be texted, unless the password form is in use', () => {
  expect(formOf(after([]), { ready: false, sms: false })).toBe('waiting')
  expect(formOf(after([]), byText)).toBe('phone')
  expect(formOf(after([]), { ready: true, sms: false })).toBe('password')
  expect(formOf(after([{ type: 'usePassword' }]), byText)).toBe('password')
  expect(formOf(after([{ type: 'typed', entry: { identifier: 's', password: '' } }]), byText)).toBe(
    'password',
  )
  expect(formOf(after([], 'sara'), { ready: false, sms: false })).toBe('password')
  expect(formOf(after([{ type: 'went', to: 'register' }]), byText)).toBe('phoneSignup')
})

it('keeps the password form while another stage is visited', () => {
  const entry = { identifier: 'sara', password: 'x' }
  const flow = after([
    { type: 'usePassword' },
    { type: 'typed', entry },
    { type: 'went', to: 'forgot' },
    { type: 'went', to: 'door' },
  ])
  expect([formOf(flow, byText), flow.entry]).toEqual(['password', entry])
  expect(signInFlow(flow, { type: 'usePassword', identifier: 'omid' }).entry.identifier).toBe('omid')
})

it('leads to the password form with a new password whose answer was lost', () => {
  const entry = { identifier: 'sara', password: 'new' }
  const flow = after([
    { type: 'went', to: 'forgot' },
    { type: 'mayRenew', reply: {} as never },
    { type: 'renewed', entry },
  ])
  expect([formOf(flow, byText), flow.entry, flow.renewing]).toEqual(['password', entry, null])
})

it('begins a forgotten password anew when the new one is given up', () => {
  const flow = after([{ type: 'went', to: 'forgot' }])
  const left = signInFlow(signInFlow(flow, { type: 'mayRenew', reply: {} as never }), { type: 'renewalLeft' })
  expect([left.stage, left.renewing]).toEqual(['forgot', null])
  expect(left.visit).toBeGreaterThan(flow.visit)
})
