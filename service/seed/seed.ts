import { newChat } from '../chats'
import { storeMessage } from '../messageStore'
import { officialChatOf } from '../officialChat'
import type { Service } from '../service'
import { seedPeople } from './people'

/** Fills an empty world with people who have things to say. */
export function seedWorld(service: Service): void {
  const people = seedPeople(service)
  for (const account of service.world.accounts.values()) {
    if (account.kind === 'person') officialChatOf(service, account, people.official)
  }
  const chat = newChat(service, 'private', [people.sara.user.id, people.omid.user.id])
  storeMessage(service, chat, { senderId: people.omid.user.id, type: 'text', content: 'سلام سارا، رسیدی؟' })
}
