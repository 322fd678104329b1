/*
 * Runs the whole seed in a fixed order: accounts, friendships, then writers that create chats and
 * communities and plan their lines on one shared `Script`. Storing comes after all of them, so
 * that messages from different places are sorted by time together. Each writer hands back a
 * function that sets read marks, which needs the ids given by storing.
 */
import { MINUTE, timeMs } from '../base/clock'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import { nextId, type Account } from '../base/world'
import { savedChatOf } from '../chats/chatRoutes'
import { newChat } from '../chats/chats'
import { writeChats } from './chatTalks'
import { seedPeople, type People } from './people'
import { writePlayers } from './playersTalk'
import { Script, setReadMarks } from './script'
import { writeServers } from './serverTalks'

/** Fills an empty world with people who have things to say. */
export function seedWorld(service: Service): void {
  const people = seedPeople(service)
  befriend(service, people)
  const script = new Script(service)
  // `greetEverybody` stands last because it goes through the accounts that exist by then.
  const finishings = [
    writeChats(service, people, script),
    writeServers(service, people, script),
    writePlayers(service, people, script),
    greetEverybody(service, people, script),
  ]
  script.store()
  for (const finish of finishings) finish()
}

/** Official chats are as old as their accounts. */
function greetEverybody(service: Service, { official }: People, script: Script): () => void {
  const persons = [...service.world.accounts.values()].filter(
    ({ kind, passwordHash }) => kind === 'person' && passwordHash !== '',
  )
  const chats = persons.map((account) => {
    const chat = newChat(service, 'official', [official.user.id, account.user.id])
    // For an account that joined 400 days ago this is 576,000 minutes, which puts the welcome at
    // the moment of joining.
    const minutes = (service.clock.now() - timeMs(account.joinedAt)) / MINUTE
    script.talk(chat, minutes, [{ by: official, text: sentence('chat.svc.welcome') }])
    savedChatOf(service, account).createdAt = account.joinedAt
    // `Object.assign` changes the chat itself and returns it, so the script and the read marks
    // deal with the same object.
    return Object.assign(chat, { createdAt: account.joinedAt })
  })
  return () => chats.forEach((chat) => setReadMarks(chat))
}

function befriend(service: Service, { sara, omid, mina, reza, emma, liam }: People): void {
  // Nothing here looks for doubles, so each pair is listed in one direction only.
  const link = (from: Account, to: Account, accepted = true) =>
    service.world.friendLinks.push({
      id: nextId(service.world),
      from: from.user.id,
      to: to.user.id,
      accepted,
    })
  for (const friend of [omid, mina, reza, emma]) link(sara, friend)
  for (const friend of [mina, reza, emma, liam]) link(omid, friend)
  link(emma, liam)
  link(mina, reza)
  // The one link left unaccepted: a request from liam that waits for sara.
  link(liam, sara, false)

  const names: [Account, string, string][] = [
    [omid, 'امید', 'دانشگاه'],
    [mina, 'مینا', 'راد'],
    [reza, 'رضا', ''],
  ]
  // Only sara's list is filled; the names are those she saved, not the accounts' display names.
  for (const [account, firstName, lastName] of names) {
    const phone = account.user.phone ?? ''
    const id = nextId(service.world)
    sara.contacts.push({ id, phone, firstName, lastName, source: 'phone', devices: ['seed'] })
  }
}
