import assert from 'node:assert/strict'
import { pause } from '@/core/pause'
import type * as PageVoice from '@/platform/voice/pageVoice'
import type { PhoneTest } from './harness'
import { call, callsOf, friends, openChat, see, signIn, until } from './steps'

export const tests: PhoneTest[] = [
  {
    name: 'a call is placed and answered',
    async run(context) {
      const { sara, omid } = await friends(context)
      await pause(300)
      await call(sara, omid)
    },
  },
  {
    name: 'a call is placed as soon as the chat is open',
    async run(context) {
      const { sara, omid } = await friends(context)
      await call(sara, omid)
    },
  },
  {
    name: 'who declines a call over a slow line can call back at once',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      await openChat(omid, chat.id)
      sara.delayMs = omid.delayMs = 300
      sara.press('Voice call')
      await see(omid, 'Decline')
      omid.press('Decline')
      await pause(900)
      await call(omid, sara)
    },
  },
  {
    name: 'a camera that another app takes away is off',
    async run(context) {
      const { sara, omid } = await friends(context)
      await call(sara, omid)
      await callsOf(sara).toggleCamera()
      assert(callsOf(sara).camOn)
      const { voicePage } = sara.module<typeof PageVoice>('src/platform/voice/pageVoice.ts')
      voicePage.take({ event: 'onLost', payload: {}, camera: true }, () => {})
      await see(sara, 'Cannot enable camera')
      assert(!callsOf(sara).camOn)
    },
  },
  {
    name: 'a push rings while the app is closed',
    async run(context) {
      const open = await signIn(context, 'sara')
      open.end()
      const phone = context.phone(open.storage)
      phone.push({ type: 'call', conversationId: '1', callerName: 'Omid', callType: 'audio' })
      const notice = () => phone.calls.find(({ name }) => name === 'NotifeeApiModule.displayNotification')
      await until(notice, () => 'a notice')
      assert.match(JSON.stringify(notice()), /"loopSound":true/)
    },
  },
]
