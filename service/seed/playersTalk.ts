/*
 * Builds one big public community and fills it: the crowd and three of the main people become
 * members, get roles, talk and sit in voice rooms. Sections come before rooms, which need their
 * ids, and members before roles and seats. The talk is only planned on the script here; the
 * function returned sets the read marks and must run after `script.store()`, when the messages
 * exist.
 */
import { P } from '@/core/protocol'
import type { Service } from '../base/service'
import type { Account, Room } from '../base/world'
import { newCommunitySeat } from '../servers/communities'
import { addRole, addRoom, addSection, createCommunity } from '../servers/newCommunity'
import { seedCrowd } from './crowd'
import { photo, portrait } from './media'
import type { People } from './people'
import type { Line, Script } from './script'

/**
 * Minutes, the unit of `talk` and `gap`, unlike the millisecond `HOUR` that people.ts takes from
 * the clock.
 */
const HOUR = 60

const say = (by: Account, text: string, more: Partial<Line> = {}): Line => ({ by, text, ...more })

/** A large community on an ordinary evening: people write, play and sit in voice. */
export function writePlayers(service: Service, people: People, script: Script): () => void {
  const crowd = seedCrowd(service)
  // The cast holds only while the crowd has at least eight accounts.
  const [nilufar, kian, tara, behrad, hana, sepehr, maryam, noah] = crowd as [
    Account,
    Account,
    Account,
    Account,
    Account,
    Account,
    Account,
    Account,
  ]
  const { sara, reza, emma } = people
  const club = createCommunity(service, {
    name: 'شب\u200cنشینی | بازی و گپ',
    description: 'هر شب یک بازی تازه، از تخته\u200cنرد تا مافیا. چای با خودتان!',
    icon: portrait(service, 3),
    banner: photo(service, 0).fileUrl,
    ownerId: nilufar.user.id,
    isPublic: true,
    isVerified: true,
    invites: new Map([['SHABNESHINI', { expiresAt: null, usesLeft: null }]]),
  })
  // The first of the crowd is skipped here, being the owner named above.
  for (const { user } of [...crowd.slice(1), sara, reza, emma]) {
    club.members.set(user.id, newCommunitySeat(club))
  }
  // No permissions at all: the role is a coloured name that can be mentioned.
  const players = addRole(service, club, {
    name: 'بازیکن',
    color: '#2563eb',
    permissions: 0,
    mentionable: true,
  })
  const hosts = addRole(service, club, {
    name: 'میزبان شب',
    color: '#c2410c',
    permissions: P.MANAGE_MESSAGES | P.MOVE_MEMBERS | P.MUTE_MEMBERS | P.MODERATE_MEMBERS,
    mentionable: true,
  })
  // The `!` leans on the loop above; an account that wasn't seated there would throw here.
  for (const { user } of [sara, reza, tara, noah]) club.members.get(user.id)!.roles = [players.id]
  // Assigning replaces the whole list, so hosts are given the players' role again.
  for (const { user } of [kian, hana]) club.members.get(user.id)!.roles = [players.id, hosts.id]

  const front = addSection(service, club, 'ورودی')
  const hall = addSection(service, club, 'سالن')
  const tables = addSection(service, club, 'میزهای صوتی')
  const inFront = { sectionId: front.id }
  const inHall = { sectionId: hall.id }
  const news = addRoom(service, club, '📣 برنامه\u200cی هفته', 'announce', inFront)
  addRoom(service, club, 'قوانین خانه', 'text', inFront)
  const lounge = addRoom(service, club, '☕ گپ آزاد', 'text', { ...inHall, description: 'از هر دری سخنی' })
  const mafia = addRoom(service, club, '🕵️ مافیا', 'text', {
    ...inHall,
    description: 'هم\u200cتیمی پیدا کنید',
  })
  const finds = addRoom(service, club, 'عکس\u200cهای شما', 'text', inHall)
  const lobby = addRoom(service, club, 'دورهمی', 'voice', { sectionId: tables.id })
  const chess = addRoom(service, club, 'میز مافیا', 'voice', { sectionId: tables.id, userLimit: 12 })
  addRoom(service, club, 'میز دونفره', 'voice', { sectionId: tables.id, userLimit: 2 })

  script.talk(news, 6 * HOUR, [
    say(nilufar, 'امشب ساعت ۹: مافیا با گرداننده\u200cی مهمان. ظرفیت ۱۲ نفر.', {
      isPinned: true,
      likes: [
        ['🔥', kian],
        ['🔥', hana],
        ['🎉', emma],
      ],
    }),
  ])
  // Times count back from the last line, 6 minutes ago: the others fall 15, 16, 38 and 41 minutes
  // ago. The first line's own gap of 40 moves nothing.
  script.talk(lounge, 6, [
    say(behrad, 'کسی نسخه\u200cی دونفره\u200cی تخته رو آنلاین پیشنهاد می\u200cکنه؟', { gap: 40 }),
    say(tara, 'بیا میز دونفره، خودم یادت می\u200cدم', { gap: 3, likes: [['🙌', behrad]] }),
    say(noah, 'What does شب\u200cنشینی mean exactly?', { gap: 22 }),
    say(sepehr, 'Staying up together, with tea 🍵', { gap: 1, likes: [['❤️', noah]] }),
    say(maryam, 'امشب کیک هم هست، فقط از راه دور 🍰', { gap: 9 }),
  ])
  // The text after the @ must match the role's name, since mentions are looked up in the
  // community's roles when the line is stored.
  script.talk(mafia, 2, [
    say(hana, '@بازیکن سه جای خالی مونده، کی میاد؟', { gap: 12 }),
    say(kian, 'من گرداننده\u200cام، پنج دقیقه\u200cی دیگه شروع می\u200cکنیم', { gap: 4 }),
  ])
  // There is no `text`, so the caption that `photo` puts in `content` is what gets stored.
  script.talk(finds, 20 * HOUR, [{ by: tara, ...photo(service, 3, 'میز بازی دیشب') }])

  const sit = (room: Room, sitting: Account[], state: { muted?: boolean; deafened?: boolean } = {}) => {
    for (const { user } of sitting) {
      // `state` comes last and overrides the two flags; without it people sit unmuted.
      const seat = { socketId: null, seat: '', isMovable: true, muted: false, deafened: false, ...state }
      room.voices.set(user.id, seat)
    }
  }
  sit(lobby, [nilufar, behrad, noah])
  sit(lobby, [sepehr], { muted: true })
  // With the muted one below, six people sit at a table for twelve, so there is room to join.
  sit(chess, [hana, kian, ...crowd.slice(9, 12)])
  sit(chess, crowd.slice(12, 13), { muted: true, deafened: true })

  return () => {
    const readAll = (account: Account, except: Map<Room, number>) => {
      for (const room of club.rooms) {
        // Leaves that many of the last messages unread. Going back past the first message gives 0,
        // nothing read.
        const mark = room.messages.at(-1 - (except.get(room) ?? 0))?.id ?? 0
        club.members.get(account.user.id)?.readIds.set(room.id, mark)
      }
    }
    for (const account of [...crowd, reza, emma]) readAll(account, new Map())
    // The lounge has five messages, so 3 puts the mark on the second. `mafia` has two, so 2 leaves
    // both unread.
    readAll(
      sara,
      new Map([
        [lounge, 3],
        [mafia, 2],
      ]),
    )
  }
}
