import assert from 'node:assert/strict'
import { pause } from '@/core/pause'
import { PASSWORD } from '../service/seed/people'
import type { PhoneTest } from './harness'
import type { Phone } from './phone'
import { chatsOf, routerOf, see, signIn, write } from './steps'

const INVISIBLE = 'Invisible Others see you as offline.'

export const tests: PhoneTest[] = [
  {
    name: 'a code can be typed though the phone has ended the app while it was read',
    async run(context) {
      context.service.control.setOptions({ sms: true })
      const askForCode = async (phone: Phone) => {
        phone.open()
        await write(phone, 'Mobile number', '09127000003')
        phone.press('Send code')
        await see(phone, 'Enter the 6-digit code')
      }
      const phone = context.phone()
      await askForCode(phone)
      phone.end()
      await askForCode(context.phone(phone.storage))
    },
  },
  {
    name: 'who goes back to the number is not sent on by a late answer',
    async run(context) {
      const { control } = context.service
      const sara = await signIn(context, 'sara')
      control.setOptions({ sms: true, codeWaitS: 1 })
      control.setUser({ user: 'sara', fields: { phone: null, needsContact: true } })
      await see(sara, 'Current password')
      await write(sara, 'Mobile number', '09121234567')
      await write(sara, 'Current password', PASSWORD)
      sara.press('Send confirmation code')
      await see(sara, 'Send a new code')
      sara.delayMs = 300
      sara.press('Send a new code')
      await pause(100)
      sara.press('Change')
      await pause(1000)
      assert.match(sara.text(), /Send confirmation code/)
    },
  },
  {
    name: 'recovery codes that came when their screen had gone are made anew',
    async run(context) {
      const { control } = context.service
      // Their introduction would come over the screen.
      control.setOptions({ contacts: false })
      const sara = await signIn(context, 'sara')
      const open = () => routerOf(sara).push('/two-factor')
      open()
      await see(sara, 'It is off')
      sara.press('Turn on')
      await see(sara, 'Current password')
      await write(sara, 'Current password', PASSWORD)
      sara.press('Continue')
      await see(sara, 'Enter the 6-digit code')
      await write(sara, '6-digit code from the app', control.authenticatorCode({ user: 'sara' })!)
      sara.delayMs = 300
      sara.press('Turn on')
      await pause(100)
      sara.back()
      await pause(1000)
      open()
      await see(sara, 'ten new recovery codes')
    },
  },
  {
    name: 'a status that was chosen stands against an older answer',
    async run(context) {
      const { control } = context.service
      control.setOptions({ contacts: false })
      // Who signs in asks for their record.
      control.addFault({ on: 'GET /auth/me', what: 'hold' })
      const sara = await signIn(context, 'sara')
      routerOf(sara).push('/settings')
      await see(sara, 'Online status')
      sara.press('Online status Online')
      await see(sara, INVISIBLE)
      sara.press(INVISIBLE)
      await pause(500)
      control.liftFaults()
      await pause(500)
      assert.equal(chatsOf(sara).user?.status, 'offline')
    },
  },
]
