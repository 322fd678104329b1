/*
 * Fills the world with conversations to start from: private chats, two groups and sara's saved
 * messages. Each chat is created first and then given to script.talk with a number of minutes and
 * its lines in speaking order. Read marks, the pin and the mute wait in the returned function, so
 * a caller that drops it gets the messages without any of these.
 */
import { DAY, timeOf } from '../base/clock'
import type { Service } from '../base/service'
import type { Account, Chat } from '../base/world'
import { newChat } from '../chats/chats'
import { longTalk } from './longChat'
import { photo, portrait, textFile, voiceNote } from './media'
import type { People } from './people'
import { setReadMarks, type Line, type Script } from './script'

const LONG_CHAT = 5200
/**
 * In minutes, like the gaps and the numbers passed to script.talk: 9 * HOUR is 540. Don't mix it
 * with DAY, which comes from the clock and is subtracted from clock time.
 */
const HOUR = 60
const DAY_MINUTES = 24 * HOUR

/**
 * Whatever is in more is spread last and wins over by and text. Lines with media are written as
 * plain objects instead, because photo, voiceNote and textFile bring their own fields.
 */
const say = (by: Account, text: string, more: Partial<Line> = {}): Line => ({ by, text, ...more })

/** Private chats, groups and saved messages. Gives what is left to do once everything is stored. */
export function writeChats(service: Service, people: People, script: Script): () => void {
  const { sara, omid, mina, reza, emma, liam } = people
  const privateChat = (one: Account, other: Account) => {
    const chat = newChat(service, 'private', [one.user.id, other.user.id])
    // Backdates the chat by 420 days, and groups below by 200, in place of the creation time
    // newChat gave it.
    chat.createdAt = timeOf(service.clock.now() - 420 * DAY)
    return chat
  }
  const group = (name: string, owner: Account, others: Account[], more: Partial<Chat>) => {
    const chat = newChat(
      service,
      'group',
      [owner, ...others].map((account) => account.user.id),
    )
    const createdAt = timeOf(service.clock.now() - 200 * DAY)
    // Changes and returns the very object newChat made, not a copy. As more is applied last, it
    // could also replace the name, owner or creation time.
    return Object.assign(chat, { name, ownerId: owner.user.id, createdAt }, more)
  }

  const friends = privateChat(sara, omid)
  // This chat is talked in twice: the long generated history goes in first, then the handwritten
  // lines below.
  script.talk(friends, 9 * HOUR, longTalk(service, [sara, omid], LONG_CHAT, 400))
  const plan = say(omid, 'برای آخر هفته برنامه\u200cای داری؟', { gap: 5 * HOUR })
  script.talk(friends, 4, [
    plan,
    say(sara, 'فعلاً نه. چطور؟', { gap: 6 }),
    say(
      omid,
      'یه مسیر تازه پیدا کردم بالای دربند. دو ساعت بالا، یه ساعت پایین، وسطش هم یه چای\u200cخونه\u200cی قدیمی هست که صاحبش هنوز با زغال چای دم می\u200cکنه.',
    ),
    { by: omid, ...photo(service, 3, 'هفته\u200cی پیش از همون\u200cجا گرفتم'), likes: [['😍', sara]] },
    say(sara, 'چقدر قشنگه! من هستم', { answers: plan }),
    { by: sara, ...voiceNote(service, 7) },
    say(omid, 'عالی. مینا و رضا رو هم خبر می\u200cکنم 👌', { gap: 3 }),
    say(omid, 'پنجشنبه ۷ صبح، میدون تجریش؟'),
  ])

  const withMina = privateChat(sara, mina)
  // The four photos share one albumId, and the last three follow with a gap of 0. The caption sits
  // on the first alone.
  script.talk(withMina, 95, [
    say(mina, 'عکس\u200cهای نمایشگاه آماده شد'),
    { by: mina, ...photo(service, 0, 'کدوم برای پوستر؟'), albumId: 'poster', gap: 2 },
    { by: mina, ...photo(service, 1), albumId: 'poster', gap: 0 },
    { by: mina, ...photo(service, 4), albumId: 'poster', gap: 0 },
    { by: mina, ...photo(service, 6), albumId: 'poster', gap: 0 },
    say(sara, 'اولی! رنگش به متن هم میاد', { likes: [['❤️', mina]], gap: 12 }),
    say(mina, 'منم همین رو می\u200cگفتم. تا فردا نسخه\u200cی نهایی رو می\u200cفرستم', { gap: 3 }),
  ])

  const withEmma = privateChat(sara, emma)
  script.talk(withEmma, 3 * HOUR, [
    say(emma, 'Hi Sara! How do you say "see you soon" in Persian?'),
    say(sara, 'به زودی می\u200cبینمت 🙂 It sounds like "be zudi mibinamet".', { gap: 4 }),
    say(emma, 'به زودی می\u200cبینمت! Did I type that right?', { gap: 2, likes: [['👏', sara]] }),
    say(sara, 'Perfect. You even got the half-space right, which most people here forget.'),
    say(
      emma,
      'My flight lands on the 14th. I have three free days in Tehran and no plan at all, so I am entirely in your hands.',
      { gap: 9 },
    ),
    say(sara, 'Then we start with breakfast. Everything else follows.', { isEdited: true }),
  ])

  const withReza = privateChat(sara, reza)
  script.talk(withReza, DAY_MINUTES + 40, [
    say(reza, 'سلام، فایل قرارداد رو دیدی؟'),
    {
      by: reza,
      ...textFile(
        service,
        'قرارداد-پیش\u200cنویس.txt',
        'پیش\u200cنویس قرارداد همکاری\n\n۱. موضوع\n۲. مدت\n۳. هزینه\n',
      ),
    },
    say(sara, 'خوندم. بند ۳ رو یه کم ساده\u200cتر بنویسیم؟', { gap: 50 }),
    say(reza, 'اشتباه فرستادم', { gone: true }),
    say(reza, 'باشه، امشب درستش می\u200cکنم', { gap: 2 }),
  ])

  // The one private chat here without sara, so it belongs to emma and liam alone.
  const withLiam = privateChat(emma, liam)
  script.talk(withLiam, 6 * HOUR, [
    say(liam, 'I found a board game in which you run a tea house'),
    say(emma, 'Of course you did', { gap: 2 }),
    say(liam, "It takes four hours and nobody has ever won. It's perfect."),
  ])

  // The rights tests find this group by the first word of its name and expect omid to own it, with
  // sara and reza as members. Changing any of that breaks them.
  const hikers = group('کوه\u200cنوردی پنجشنبه\u200cها ⛰️', omid, [sara, mina, reza, emma], {
    avatar: portrait(service, 3),
    description: 'هر پنجشنبه یک مسیر تازه. کفش مناسب یادتان نرود.',
  })
  // Held apart for the same reason as plan above: reza's answer refers to this object.
  const question = say(mina, 'کی چادر داره؟', { gap: 30 })
  script.talk(hikers, 12, [
    say(omid, 'بچه\u200cها @everyone این هفته دربند، ساعت ۷ میدون تجریش', {
      likes: [
        ['👍', sara],
        ['👍', mina],
        ['🔥', reza],
      ],
    }),
    say(reza, 'من یه کم دیر می\u200cرسم، ۷ و ربع', { gap: 18 }),
    question,
    say(reza, 'من دارم، چهارنفره', { answers: question }),
    say(emma, 'Can I join if I only have running shoes?', { gap: 22 }),
    say(omid, 'Sure, the path is dry this week', { gap: 2, likes: [['🙏', emma]] }),
    {
      by: mina,
      ...photo(service, 5, 'هفته\u200cی پیش، برای اونایی که نیومدن 😏'),
      likes: [
        ['😂', reza],
        ['😍', sara],
      ],
    },
    say(omid, '@sara نون و پنیر با تو؟', { gap: 8 }),
  ])

  const games = group('Game night', liam, [emma, sara, omid], {
    avatar: portrait(service, 1),
    description: 'Fridays, eight o’clock, bring snacks',
  })
  script.talk(games, 26 * HOUR, [
    say(liam, 'Friday is on. Theme: games with trains.'),
    say(emma, 'Is there any other kind?', {
      gap: 6,
      likes: [
        ['😂', liam],
        ['😂', omid],
      ],
    }),
    say(sara, 'I bring the snacks, somebody else explains the rules', { gap: 14 }),
    say(omid, 'قوانین با من، ولی فقط یک بار توضیح می\u200cدم 😄', { gap: 3 }),
  ])

  // Saved messages are a chat whose single member is the person who keeps them.
  const saved = newChat(service, 'saved', [sara.user.id])
  script.talk(saved, 2 * DAY_MINUTES, [
    say(sara, 'ایده\u200cها برای پوستر:\n۱. خط نستعلیق بزرگ\n۲. فقط یک رنگ\n۳. عکس مینا در پس\u200cزمینه'),
    say(sara, 'کد پستی خونه\u200cی جدید: ۱۹۸۳۹-۵۴۳۲۱', { gap: DAY_MINUTES }),
    { by: sara, ...photo(service, 8), gap: 90 },
  ])

  return () => {
    setReadMarks(friends, [[sara, 2]])
    setReadMarks(withMina, [[sara, 1]])
    setReadMarks(withEmma)
    setReadMarks(withReza)
    setReadMarks(withLiam, [[emma, 1]])
    setReadMarks(hikers, [
      [sara, 3],
      [emma, 2],
    ])
    setReadMarks(games, [[omid, 0]])
    setReadMarks(saved)
    // Pin and mute belong to sara's membership, not to the chat, so the other members' entries
    // stay untouched. The lookup can come back undefined, hence the check.
    const pinned = hikers.members.get(sara.user.id)
    if (pinned) pinned.isPinned = true
    const quiet = games.members.get(sara.user.id)
    if (quiet) quiet.mutedUntil = 'forever'
  }
}
