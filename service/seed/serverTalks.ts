/*
 * Creates three communities with their members, roles, rooms and talk. In each, members are seated
 * before roles are given or read marks set, because both are kept on the seat. Lines are only
 * planned on the script, with times in minutes counted back from now. The function returned runs
 * once the script is stored and marks everything read, except for a few messages left new for
 * sara.
 */
import { P } from '@/core/protocol'
import type { Service } from '../base/service'
import type { Account, Community } from '../base/world'
import { addBots } from '../bots/botEvents'
import { newCommunitySeat } from '../servers/communities'
import { addRole, addRoom, addSection, createCommunity } from '../servers/newCommunity'
import { photo, portrait } from './media'
import type { People } from './people'
import type { Line, Script } from './script'

/**
 * Minutes, as `talk` and `gap` expect.
 */
const HOUR = 60
const DAY = 24 * HOUR

/**
 * `more` is spread last, so it may replace the author or the text too.
 */
const say = (by: Account, text: string, more: Partial<Line> = {}): Line => ({ by, text, ...more })

/** Two servers that people live in, and two more to discover. */
export function writeServers(service: Service, people: People, script: Script): () => void {
  const { sara, omid, mina, reza, emma, liam } = people
  // Sets a fresh seat, so taking in someone already seated would drop their roles and read marks.
  const takeIn = (community: Community, accounts: Account[]) => {
    for (const { user } of accounts) community.members.set(user.id, newCommunitySeat(community))
  }
  // Replaces the roles instead of adding to them, and quietly does nothing for an account without
  // a seat.
  const give = (community: Community, account: Account, roles: { id: number }[]) => {
    const seat = community.members.get(account.user.id)
    if (seat) seat.roles = roles.map((role) => role.id)
  }

  const studio = createCommunity(service, {
    name: 'استودیو باران',
    description: 'جایی برای طراح\u200cها، برنامه\u200cنویس\u200cها و هر کسی که چیزی می\u200cسازد',
    icon: portrait(service, 4),
    ownerId: omid.user.id,
    isVerified: true,
    invites: new Map([['BARAN2025', { expiresAt: null, usesLeft: null }]]),
  })
  takeIn(studio, [sara, mina, reza, emma, liam])
  addBots(service, studio)
  // Permissions are bit flags joined with `|`; a role holds just the ones listed.
  const makers = addRole(service, studio, {
    name: 'سازنده\u200cها',
    color: '#14b8a6',
    permissions: P.MENTION_EVERYONE | P.MANAGE_MESSAGES,
    mentionable: true,
  })
  const helpers = addRole(service, studio, {
    name: 'Helpers',
    color: '#be185d',
    permissions:
      P.MANAGE_MESSAGES |
      P.MANAGE_CHANNELS |
      P.MANAGE_ROLES |
      P.KICK_MEMBERS |
      P.MODERATE_MEMBERS |
      P.MUTE_MEMBERS,
    mentionable: true,
  })
  const managers = addRole(service, studio, { name: 'مدیر', color: '#7c3aed', permissions: P.ADMINISTRATOR })
  // Sara needs both roles in one call, since a second call would overwrite the first.
  give(studio, sara, [makers, helpers])
  give(studio, mina, [managers])
  give(studio, emma, [makers])

  const start = addSection(service, studio, 'شروع')
  const talk = addSection(service, studio, 'گفتگو')
  const voices = addSection(service, studio, 'صدا')
  const news = addRoom(service, studio, 'اعلان\u200cها', 'announce', { sectionId: start.id })
  const lobby = addRoom(service, studio, 'عمومی', 'text', {
    sectionId: talk.id,
    description: 'هر حرفی که جای دیگری ندارد',
  })
  const design = addRoom(service, studio, 'طراحی', 'text', {
    sectionId: talk.id,
    description: 'کار نشان بدهید، نظر بگیرید',
  })
  const english = addRoom(service, studio, 'english-corner', 'text', { sectionId: talk.id })
  const ideas = addRoom(service, studio, 'ایده\u200cها', 'forum', { sectionId: talk.id })
  // The default role is the one to shut out of the managers' room. If none were found, the room
  // would get no overrides and nothing would be denied.
  const everybody = studio.roles.find((role) => role.isDefault)
  addRoom(service, studio, 'اتاق مدیرها', 'text', {
    sectionId: start.id,
    overrides: everybody ? [{ roleId: everybody.id, allow: 0, deny: P.VIEW_CHANNELS }] : [],
  })
  addRoom(service, studio, 'کافه', 'voice', { sectionId: voices.id })
  addRoom(service, studio, 'تمرکز', 'voice', { sectionId: voices.id, userLimit: 4 })

  // The last line is 2 days old and its gap is a day, so the first was said 3 days ago.
  script.talk(news, 2 * DAY, [
    say(
      omid,
      'سلام به همه. این هفته سه کار تازه داریم:\n\n• بازبینی رنگ\u200cها\n• آموزش عکاسی با مینا\n• شب بازی با Liam',
      {
        likes: [
          ['🎉', sara],
          ['🎉', emma],
          ['❤️', mina],
        ],
        isPinned: true,
      },
    ),
    say(mina, 'کلاس عکاسی شنبه ساعت ۶، توی کانال کافه', { gap: DAY }),
  ])
  // Kept in a variable because the answer below points to this very object. The script finds the
  // stored message by identity, so a copy with the same text would leave the reply without its
  // target.
  const shot = say(sara, 'کدوم حاشیه بهتره؟ باریک یا بدون حاشیه؟', { gap: 20 })
  // Counted back from 35 minutes ago: the question about the weekly call falls at 38, the thanks
  // at 158 and the question about fonts at 176. The long pause of nine hours before that one parts
  // the welcome from the later talk. The opening line brings its own `type`, which overrides the
  // usual `text`.
  script.talk(lobby, 35, [
    { by: liam, type: 'system', content: '', gap: 3 * DAY },
    say(reza, 'خوش اومدی Liam 👋', {
      gap: 4,
      likes: [
        ['👋', liam],
        ['👋', emma],
      ],
    }),
    say(liam, 'Thank you! My Persian stops at "سلام" but I am trying', { gap: 3 }),
    say(omid, 'برای شروع کافیه 😄', { gap: 1 }),
    say(reza, 'کسی تجربه\u200cی کار با فونت متغیر داره؟ روی گوشی\u200cهای قدیمی کند نمی\u200cشه؟', {
      gap: 9 * HOUR,
    }),
    say(
      sara,
      'من امتحان کردم. اگه فقط یک محور داشته باشه مشکلی نیست، ولی با سه محور پیمایش روی گوشی\u200cهای ارزون لرزش پیدا می\u200cکنه. می\u200cتونی فایل رو کوچیک کنی و فقط حروف فارسی و لاتین رو نگه داری.',
      { gap: 16, likes: [['🙏', reza]] },
    ),
    say(reza, 'خیلی کمک کرد، ممنون', { gap: 2 }),
    say(emma, '@سازنده\u200cها is the weekly call still on?', { gap: 2 * HOUR }),
    say(mina, 'بله، ساعت ۵', { gap: 3 }),
  ])
  // `shot` must stand before its answer, as an answer finds only messages stored earlier. The
  // lines fall 205, 185, 184 and 180 minutes ago; the one without a gap counts as 1.
  script.talk(design, 3 * HOUR, [
    { by: sara, ...photo(service, 2, 'طرح اول برای صفحه\u200cی ورود') },
    shot,
    say(mina, 'بدون حاشیه. نفس می\u200cکشه', { answers: shot, likes: [['👍', omid]] }),
    { by: mina, ...photo(service, 7, 'مثل این'), gap: 4 },
  ])
  script.talk(english, 7 * HOUR, [
    say(emma, 'Today\'s phrase: "to kill two birds with one stone"', { isPinned: true }),
    say(reza, 'با یک تیر دو نشان زدن! ours is kinder to birds', {
      gap: 5,
      likes: [
        ['😂', emma],
        ['😂', liam],
      ],
    }),
  ])
  script.talk(ideas, 5 * DAY, [
    say(reza, 'یک کتابخانه\u200cی مشترک: هر کس کتابی را که تمام کرده اینجا معرفی کند'),
  ])

  const players = createCommunity(service, {
    name: 'Dice & Tea',
    description: 'Board games, bad puns and good tea',
    icon: portrait(service, 1),
    ownerId: liam.user.id,
    isPublic: true,
  })
  takeIn(players, [emma, omid])
  // These rooms are added without a section, as this community has none.
  const table = addRoom(service, players, 'the-table', 'text', { description: 'Who plays what, and when' })
  addRoom(service, players, 'Game room', 'voice')
  script.talk(table, 8 * HOUR, [
    say(liam, 'House rule: whoever spills the tea shuffles the cards'),
    say(emma, 'So you shuffle. Always.', { gap: 4, likes: [['😂', omid]] }),
  ])

  const readers = createCommunity(service, {
    name: 'باشگاه کتاب',
    description: 'ماهی یک کتاب، بدون عجله',
    icon: portrait(service, 2),
    ownerId: mina.user.id,
    isPublic: true,
    isVerified: true,
  })
  takeIn(readers, [reza])
  const shelf = addRoom(service, readers, 'کتاب این ماه', 'text')
  script.talk(shelf, 2 * DAY, [
    say(mina, 'این ماه داستان کوتاه می\u200cخوانیم؛ هر کس یکی را انتخاب کند و بگوید چرا.'),
  ])

  return () => {
    for (const community of [studio, players, readers]) {
      for (const seat of community.members.values()) {
        // A room nobody wrote in gets 0.
        for (const room of community.rooms) seat.readIds.set(room.id, room.messages.at(-1)?.id ?? 0)
      }
    }
    // Must follow the loop, which would otherwise overwrite it. The lobby has nine messages, so
    // the mark lands on the sixth, sara's own long answer, and three stay unread.
    studio.members.get(sara.user.id)?.readIds.set(lobby.id, lobby.messages.at(-4)?.id ?? 0)
    // Third from the end is `shot`, so the two replies from mina are new to her.
    studio.members.get(sara.user.id)?.readIds.set(design.id, design.messages.at(-3)?.id ?? 0)
  }
}
