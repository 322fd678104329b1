import type { PhoneTest } from './harness'
import { chatsOf, friends, see, until } from './steps'

export const tests: PhoneTest[] = [
  {
    name: 'a voice note goes out',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      sara.press('Voice message')
      await see(sara, '0:01')
      sara.press('Send voice message')
      const row = () => chatsOf(omid).conversations.find(({ id }) => id === chat.id)
      await until(
        () => row()?.lastMessageType === 'voice',
        () => 'the note on the other phone',
      )
    },
  },
]
