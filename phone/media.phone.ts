import assert from 'node:assert/strict'
import type * as Chosen from '@/chat/files/sendChosen'
import type * as Saving from '@/media/files/saving'
import type { PhoneTest } from './harness'
import { chatsOf, friends, openChat, routerOf, see, signIn, until } from './steps'

export const tests: PhoneTest[] = [
  {
    name: 'a picked file goes out',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      sara.press('Attach file')
      await see(sara, "Phone's gallery")
      sara.press('File')
      const row = () => chatsOf(omid).conversations.find(({ id }) => id === chat.id)
      await until(() => row()?.lastMessage === 'plan.pdf', 'the file on the other phone')
    },
  },
  {
    name: 'what was chosen is sent though the system ends the app',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      const { control } = context.service
      await openChat(omid, chat.id)
      control.addFault({ on: 'POST /upload', what: 'answer', status: 503 })
      sara.press('Attach file')
      await see(sara, "Phone's gallery")
      sara.press('File')
      await see(sara, 'plan.pdf')
      const { sendMedia } = sara.module<typeof Chosen>('src/chat/files/sendChosen.ts')
      const picture = { uri: 'content://media/1', kind: 'image', name: '1.jpg', mime: 'image/jpeg' } as const
      void sendMedia(`chat ${chat.id}`, [picture], 'at sea', null)
      await see(sara, '1.jpg')
      await until(() => Object.values(sara.storage.files).join().includes('at sea'), 'its record')
      sara.end()

      control.liftFaults()
      const again = context.phone(sara.storage)
      again.open()
      await Promise.all([see(omid, 'plan.pdf'), see(omid, 'at sea')])
      const left = () => Object.keys(again.storage.files).filter((name) => /cache|-files-/.test(name))
      await until(() => left().length === 0, 'the end of both copies')
    },
  },
  {
    name: 'a profile picture does not tell where it was taken',
    async run(context) {
      const sara = await signIn(context, 'sara')
      const avatar = () => chatsOf(sara).user?.avatar
      const before = avatar()
      routerOf(sara).push('/profile')
      await see(sara, 'Change profile picture')
      sara.press('Change profile picture')
      await until(() => avatar() !== before, 'the new picture')
      const stored = await fetch(`${context.service.url}${avatar()}`)
      assert.equal(await stored.text(), 'GIF8')
    },
  },
  {
    name: 'a picture is saved whatever its name',
    async run(context) {
      const sara = await signIn(context, 'sara')
      const { saveToPhone } = sara.module<typeof Saving>('src/media/files/saving.ts')
      await saveToPhone({ fileUrl: '/uploads/1.jpg', fileName: "Mom's day, 1.jpg", type: 'image' })
      await see(sara, 'Photo saved to the gallery')
    },
  },
]
