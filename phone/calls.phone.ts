import assert from 'node:assert/strict'
import type * as Calls from '@/calls/callStore'
import { pause } from '@/core/pause'
import type * as PageVoice from '@/platform/voice/pageVoice'
import { walkCalls } from './callWalk'
import type { PhoneContext, PhoneTest } from './harness'
import type { Phone } from './phone'
import { call, callsOf, chatWith, friends, openChat, see, signIn, until } from './steps'

const MICROPHONE = 'android.permission.RECORD_AUDIO'
const BLUETOOTH = 'android.permission.BLUETOOTH_CONNECT'
const LOUD_AND_EAR = ['SPEAKER_PHONE', 'EARPIECE']

const timesOf = (phone: Phone, name: string) => phone.calls.filter((one) => one.name === name).length
const lastOf = (phone: Phone, name: string) => phone.calls.findLast((one) => one.name === name)?.args[0]
const noticesOf = (phone: Phone) =>
  phone.calls.filter(({ name }) => name === 'NotifeeApiModule.displayNotification')

/** The phone of somebody who is signed in, its app closed. */
async function closedPhone(context: PhoneContext, username: string): Promise<Phone> {
  const open = await signIn(context, username)
  open.end()
  return context.phone(open.storage)
}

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
      await call(omid, sara)
    },
  },
  ...(['freezeSockets', 'cutSockets'] as const).map((lose) => ({
    name: `a call that was declined without a line rings no more, and the caller learns it (${lose})`,
    async run(context: PhoneContext) {
      const { sara, omid } = await friends(context)
      sara.press('Voice call')
      await see(omid, 'Decline')
      context.service.control[lose]({ user: 'omid' })
      let rings = 0
      omid
        .module<typeof Calls>('src/calls/callStore.ts')
        .useCall.subscribe(
          ({ incoming }, before) => (rings += Number(incoming !== before.incoming && incoming !== null)),
        )
      omid.press('Decline')
      await see(sara, 'Call declined')
      assert.equal(rings, 0)
    },
  })),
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
    name: 'who hangs up over a slow line can call again at once',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      sara.delayMs = 300
      for (let times = 0; times < 3; times += 1) {
        void callsOf(sara).startCall(chat)
        await pause(50)
        callsOf(sara).hangUp()
      }
      void callsOf(sara).startCall(chat)
      // By then the service has said all that it had to say of the others.
      await pause(1500)
      await see(omid, 'Answer')
      omid.press('Answer')
      await until(() => callsOf(sara).phase === 'active', 'the call')
    },
  },
  {
    name: 'who hangs up over a dead line leaves nobody alone in the call',
    async run(context) {
      const { sara, omid } = await friends(context)
      await call(sara, omid)
      context.service.control.freezeSockets({ user: 'sara' })
      callsOf(sara).hangUp()
      // The app doubts its line for 7 s, the service for more than 40.
      await until(() => !callsOf(omid).call, 'the end of the call', 30_000)
    },
  },
  {
    name: 'three people who call one another at random are where the service has them',
    run: (context) => walkCalls(context, { seed: 7, rounds: 3, delayMs: [100, 200] }),
  },
  {
    name: 'a call lets the display go dark, and only the screen in front counts its seconds',
    async run(context) {
      const { sara, omid } = await friends(context)
      await call(sara, omid)
      const secondsAfter = (words: string) =>
        Number(sara.text().match(new RegExp(`${words}.*?00:(\\d\\d)`))?.[1])
      const isOneBehind = () => secondsAfter('Minimize call') - secondsAfter('Expand call') >= 2
      await until(isOneBehind, 'a clock that stands still')
      assert.equal(lastOf(sara, 'InCallManager.setKeepScreenOn'), false)
      sara.press('Turn on camera')
      await until(() => lastOf(sara, 'InCallManager.setKeepScreenOn'), 'a display that stays on')
    },
  },
  {
    name: 'a call ends for both without a word when the app is swiped away',
    async run(context) {
      const { sara, omid } = await friends(context)
      await call(sara, omid)
      sara.swipeAway()
      await until(() => !callsOf(omid).call, 'the end of the call')
      assert.deepEqual([callsOf(sara).phase, callsOf(sara).notice], ['idle', null])
    },
  },
  {
    name: 'who answers on the notice, after the app was swiped away, comes to the call',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      await call(sara, omid)
      omid.swipeAway()
      await until(() => !callsOf(sara).call, 'the end of the call')
      await callsOf(sara).startCall(chat)
      await until(() => callsOf(omid).incoming, 'a ring')
      omid.answerNotice(chat.id)
      omid.open()
      await see(omid, 'Minimize call')
    },
  },
  {
    name: 'of two calls that ring as the app opens the one begins that was answered on its notice',
    async run(context) {
      const sara = await closedPhone(context, 'sara')
      const [mina, omid] = await Promise.all([signIn(context, 'mina'), signIn(context, 'omid')])
      for (const caller of [mina, omid]) {
        await until(() => callsOf(caller).canAnswer(), 'a connection')
        await callsOf(caller).startCall(chatWith(caller, 'sara'))
        await until(() => callsOf(caller).participants.length, 'the call')
      }
      sara.answerNotice(chatWith(omid, 'sara').id)
      sara.open()
      await until(() => callsOf(omid).phase === 'active', 'the call')
      await until(() => !callsOf(mina).call, 'the end of the other')
    },
  },
  {
    name: 'the phone is silent while it asks for the microphone',
    async run(context) {
      const { sara, omid } = await friends(context)
      let allow = () => {}
      omid.answers[MICROPHONE] = () => new Promise((resolve) => (allow = () => resolve('granted')))
      sara.press('Voice call')
      await see(omid, 'Answer')
      await until(() => timesOf(omid, 'InCallManager.startRingtoneWithVibration'), 'a ringtone')
      omid.press('Answer')
      omid.leave()
      const silenced = timesOf(omid, 'InCallManager.stopRingtone')
      assert(silenced > 0)
      await pause(200)
      assert.equal(timesOf(omid, 'InCallManager.startRingtoneWithVibration'), 1)
      assert.deepEqual(noticesOf(omid), [])
      allow()
      omid.comeBack()
      await see(sara, 'Connected')
    },
  },
  {
    name: 'the first call after Bluetooth was allowed uses the headset, not the loudspeaker',
    async run(context) {
      const { sara, omid } = await friends(context)
      omid.answers[BLUETOOTH] = async () => 'granted'
      const tellDevices = (...names: string[]) =>
        omid.emit('onAudioDeviceChanged', {
          availableAudioDeviceList: JSON.stringify(names),
          selectedAudioDevice: 'EARPIECE',
        })
      await call(sara, omid)
      tellDevices(...LOUD_AND_EAR)
      await until(() => timesOf(omid, 'InCallManager.start') === 2, 'a second look for headsets')
      tellDevices(...LOUD_AND_EAR, 'BLUETOOTH')
      await until(() => lastOf(omid, 'InCallManager.chooseAudioRoute') === 'BLUETOOTH', 'the headset')
    },
  },
  {
    name: 'a push rings while the app is closed, a second after the sound of a message',
    async run(context) {
      const phone = await closedPhone(context, 'sara')
      const began = Date.now()
      phone.push({ type: 'message', conversationId: '1', senderName: 'Omid', preview: 'Hi' })
      await until(() => noticesOf(phone).length, 'a notice')
      phone.push({ type: 'call', conversationId: '1', callerName: 'Omid', callType: 'audio' })
      await until(() => noticesOf(phone).length > 1, 'a ring')
      assert(Date.now() - began >= 1000)
      assert.match(JSON.stringify(noticesOf(phone)[1]), /"loopSound":true/)
    },
  },
  {
    name: 'a call can be answered on a phone whose connection was lost in its sleep',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      omid.leave()
      context.service.control.freezeSockets({ user: 'omid' })
      sara.press('Voice call')
      await see(sara, 'Calling')
      omid.push({ type: 'call', conversationId: String(chat.id), callerName: 'Sara', callType: 'audio' })
      await until(() => noticesOf(omid).length, 'a ring')
      omid.answerNotice(chat.id)
      omid.comeBack()
      await see(omid, 'Minimize call')
    },
  },
  {
    name: 'a closed app rings for as long as the caller waits',
    async run(context) {
      const sara = await closedPhone(context, 'sara')
      const omid = await signIn(context, 'omid')
      const chat = chatWith(omid, 'sara')
      await until(() => callsOf(omid).canAnswer(), 'a connection')
      await callsOf(omid).startCall(chat)
      sara.push({ type: 'call', conversationId: String(chat.id), callerName: 'Omid', callType: 'audio' })
      await until(() => noticesOf(sara).length, 'a ring')
      await pause(500)
      const cancelled = () => timesOf(sara, 'NotifeeApiModule.cancelAllNotificationsWithIds')
      assert.equal(cancelled(), 0)
      callsOf(omid).hangUp()
      await until(cancelled, 'silence')
    },
  },
]
