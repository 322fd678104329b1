import type { TextKey } from '@/i18n/text'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import type { Account, Chat } from '../base/world'
import { announceMessage, newChat } from '../chats/chats'
import { storeMessage } from '../chats/messageStore'
import type { DeviceKind } from './sessions'

/** Writes to the user's official chat; its first message is the welcome. */
export function writeOfficial(
  service: Service,
  account: Account,
  textKey: TextKey,
  values: Record<string, string> = {},
): void {
  writeOfficialText(service, account, sentence(textKey, values))
}

function writeOfficialText(service: Service, account: Account, content: string): void {
  const system = systemAccount(service)
  const chat = officialChatOf(service, account, system)
  announceMessage(
    service,
    chat,
    storeMessage(service, chat, { senderId: system.user.id, type: 'text', content }),
  )
}

export function officialChatOf(service: Service, account: Account, system = systemAccount(service)): Chat {
  for (const chat of service.world.chats.values()) {
    if (chat.kind === 'official' && chat.members.has(account.user.id)) return chat
  }
  const chat = newChat(service, 'official', [system.user.id, account.user.id])
  storeMessage(service, chat, {
    senderId: system.user.id,
    type: 'text',
    content: sentence('chat.svc.welcome'),
  })
  return chat
}

/** Values stand between marks that keep their direction. */
export function isolated(value: string): string {
  return `\u2066${value}\u2069`
}

export function deviceName({ app, os }: DeviceKind): string {
  return [app, os].filter(Boolean).join(' · ') || sentence('chat.svc.unknownDevice')
}

function systemAccount(service: Service): Account {
  for (const account of service.world.accounts.values()) if (account.kind === 'system') return account
  throw new Error('The world has no official account')
}
