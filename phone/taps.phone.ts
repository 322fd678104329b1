import assert from 'node:assert/strict'
import { pause } from '@/core/pause'
import type * as TextFocus from '@/platform/keyboard/textFocus'
import type * as Gallery from '@/platform/media/tavikGallery'
import type { PhoneTest } from './harness'
import type { Phone } from './phone'
import { channelsOf, chatsOf, openChat, routerOf, see, signIn, until, write } from './steps'

/** So long a dialog takes to come. */
const SETTLE_MS = 300

async function press(phone: Phone, button: string): Promise<void> {
  await see(phone, button)
  await pause(SETTLE_MS)
  phone.press(button)
}

async function openServer(phone: Phone): Promise<void> {
  const { id } = channelsOf(phone).servers[0]!
  routerOf(phone).push({ pathname: '/server/[id]', params: { id } })
}

const aChat = (phone: Phone, type: string): number =>
  chatsOf(phone).conversations.find((chat) => chat.type === type)!.id

const PHOTO = { id: '1', uri: 'file:///data/1.jpg', kind: 'image', name: '1.jpg', mime: 'image/jpeg' }

function takePhoto(phone: Phone): void {
  phone.storage.files[PHOTO.uri] = 'a picture'
  const { TavikGallery } = phone.module<typeof Gallery>('src/platform/media/tavikGallery.ts')
  Object.assign(TavikGallery!, {
    access: async () => ({ state: 'all', images: true, videos: true }),
    recent: async () => [PHOTO],
    albums: async () => [{ id: 'sea', name: 'By the sea', cover: PHOTO.uri, count: 1 }],
    prepareImage: async () => PHOTO,
  })
}

interface DoubleTap {
  what: string
  /** Leads to the button. */
  way: (phone: Phone) => Promise<void>
  button: string
  /** What the service hears of it. */
  order: string
}

const doubleTaps: DoubleTap[] = [
  {
    what: 'leave a group',
    async way(phone) {
      routerOf(phone).push({ pathname: '/chat-info/[id]', params: { id: aChat(phone, 'group') } })
      await press(phone, 'Leave group')
    },
    button: 'Leave',
    order: 'POST /chats/:id/leave',
  },
  {
    what: 'make a server',
    async way(phone) {
      phone.press('Servers (10)')
      await press(phone, 'Create or join a server')
      await press(phone, 'Create a new server')
      await write(phone, 'Server name', 'Rain')
    },
    button: 'Create',
    order: 'POST /servers',
  },
  {
    what: 'make a channel',
    async way(phone) {
      await openServer(phone)
      await press(phone, 'New Channel')
      await write(phone, 'Channel name', 'plans')
    },
    button: 'Create channel',
    order: 'POST /servers/:id/channels',
  },
  {
    what: 'make a category',
    async way(phone) {
      await openServer(phone)
      await press(phone, 'New category')
      await write(phone, 'Category name', 'Plans')
    },
    button: 'Create category',
    order: 'POST /servers/:id/sections',
  },
  {
    what: 'ask somebody to be friends',
    async way(phone) {
      routerOf(phone).push('/friends')
      await press(phone, 'Add Friend')
      await write(phone, "Your friend's username", 'kian')
    },
    button: 'Send',
    order: 'POST /friends/request',
  },
  {
    what: 'forward a message',
    async way(phone) {
      await openChat(phone, aChat(phone, 'private'))
      await see(phone, ', Read')
      phone.hold(', Read')
      await press(phone, 'Forward')
      await see(phone, 'Forward to…')
      await press(phone, 'Gn Game night')
    },
    button: 'Send to 1 chat',
    order: 'message:send',
  },
  {
    what: 'send a photo',
    async way(phone) {
      takePhoto(phone)
      await openChat(phone, aChat(phone, 'private'))
      phone.press('Attach file')
      await press(phone, 'Photo')
    },
    button: 'Send',
    order: 'POST /upload',
  },
]

export const tests: PhoneTest[] = [
  {
    name: 'a folder opens by one touch while a caption is written',
    async run(context) {
      const phone = await signIn(context, 'sara')
      await press(phone, 'Later')
      takePhoto(phone)
      await openChat(phone, aChat(phone, 'private'))
      phone.press('Attach file')
      await press(phone, 'Photo')
      phone.focus('Add a caption…')
      await press(phone, 'Folders')
      await press(phone, 'By the sea 1 item')
      await until(() => !phone.text().includes('1 item'), 'the folder')
    },
  },
  {
    name: 'a finger that moves a short list closes the keyboard over it, and opens nothing',
    async run(context) {
      const phone = await signIn(context, 'sara')
      await press(phone, 'Later')
      phone.focus('Search…')
      phone.type('Search…', 'liam')
      await see(phone, '@liam')
      const { textFieldFocused } = phone.module<typeof TextFocus>('src/platform/keyboard/textFocus.ts')
      phone.press('Search…', -40)
      assert(textFieldFocused())
      phone.press('LF Liam Ferreira @liam', -40)
      assert(!textFieldFocused())
      await pause(SETTLE_MS)
      assert.equal(context.service.control.log({ name: 'POST /chats/private' }).length, 0)
    },
  },
  {
    name: 'two touches at once press once',
    async run(context) {
      const phone = await signIn(context, 'sara')
      // The question about contacts comes by itself, and closes what is open.
      await press(phone, 'Later')
      for (const { what, way, button, order } of doubleTaps) {
        await way(phone)
        await see(phone, button)
        await pause(SETTLE_MS)
        phone.press(button)
        phone.press(button)
        const heard = () => context.service.control.log({ name: order }).length
        await until(heard, order)
        await pause(SETTLE_MS)
        assert.equal(heard(), 1, what)
        routerOf(phone).dismissTo('/')
        await pause(SETTLE_MS)
      }
    },
  },
]
