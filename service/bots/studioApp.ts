/*
 * Answers the slash commands of a studio bot and the presses on the messages they leave. runStudio
 * picks the command by name; what people see goes out through answer or whisper, while the
 * returned value is empty or names an error. The custom ids that book and lunch put on their
 * buttons and menus come back to pressStudio, which splits them to know what was pressed. Nothing
 * is stored here: a booking's outcome or a lunch order lives in the message's embed, which a press
 * rewrites.
 */
import type { AppCommand, BotCommandAnswer, ComponentRow, Embed } from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import type { Fields } from '../base/fields'
import type { StoredMessage } from '../base/world'
import { photo, portrait } from '../seed/media'
import { answer, change, type Turn, whisper } from './botMessages'

/** How many people fit in. */
const SEATS = 6
/**
 * Time between the thinking note and the reply in ask.
 */
const THINKS_MS = 700

export const STUDIO_COMMANDS: AppCommand[] = [
  {
    name: 'book',
    description: 'رزرو استودیو',
    options: [
      { name: 'title', type: 'string', required: true, minLength: 2, maxLength: 40 },
      { name: 'seats', type: 'integer', required: true, minValue: 1, maxValue: 20, description: 'چند نفر؟' },
      { name: 'hours', type: 'number', minValue: 0.5, maxValue: 8 },
      {
        name: 'light',
        type: 'string',
        choices: [
          { name: '☀️ Day', value: 'day' },
          { name: '🌙 Night', value: 'night' },
        ],
      },
      { name: 'recording', type: 'boolean' },
      { name: 'guest', type: 'user' },
      { name: 'room', type: 'channel' },
      { name: 'team', type: 'role' },
    ],
  },
  { name: 'lunch', description: 'ناهار امروز' },
  {
    name: 'ask',
    description: 'از دستیار بپرسید',
    options: [{ name: 'question', type: 'string', required: true, maxLength: 200 }],
  },
]

const texts = {
  booked: { fa: 'رزرو استودیو', en: 'Studio booking' },
  confirm: { fa: 'تأیید', en: 'Confirm' },
  cancel: { fa: 'لغو', en: 'Cancel' },
  map: { fa: 'نقشه', en: 'Map' },
  confirmed: { fa: 'تأیید شد', en: 'Confirmed' },
  cancelled: { fa: 'لغو شد', en: 'Cancelled' },
  lunch: { fa: 'ناهار امروز', en: 'Today\u2019s lunch' },
  dish: { fa: 'غذا', en: 'Dish' },
  extras: { fa: 'همراه غذا', en: 'Extras' },
  stew: { fa: 'قورمه\u200cسبزی', en: 'Herb stew' },
  soup: { fa: 'آش رشته', en: 'Noodle soup' },
  pizza: { fa: 'پیتزا', en: 'Pizza' },
  soldOut: { fa: 'تمام شده', en: 'Sold out' },
  tea: { fa: 'چای', en: 'Tea' },
  salad: { fa: 'سالاد', en: 'Salad' },
  bread: { fa: 'نان', en: 'Bread' },
  reply: { fa: 'بله، استودیو تا ساعت ۹ باز است.', en: 'Yes, the studio is open until nine.' },
}

/**
 * Takes the language once from the turn and gives back a lookup, so a command reads all its words
 * in the language of whoever acts.
 */
const wordsOf =
  ({ lang }: Turn) =>
  (key: keyof typeof texts) =>
    texts[key][lang]

/**
 * The title heads the embed, and the other options that were given become its inline fields, in
 * the order in which names() lists them. Options left out make no field.
 */
function book(turn: Turn, options: Fields): BotCommandAnswer {
  const say = wordsOf(turn)
  const title = options.text('title')
  // The command's declared range goes up to 20, but the studio has fewer seats: 6 passes, while 7
  // fits the declaration and is still refused here. This runs before anything is posted, so a
  // refused booking leaves no message.
  if (options.number('seats') > SEATS) return { error: 'bad_option', option: 'seats', why: 'range' }
  const given = options.names().filter((name) => name !== 'title')
  // Values are shown raw as strings, so a recording option of true reads "true" and light reads
  // "day" rather than its label.
  const embed: Embed = {
    title,
    url: 'https://studio.example/bookings/7',
    description: `**${say('booked')}**\n\`#7\` *${nameOf(turn.me)}* · https://studio.example/rules.`,
    color: 0x3ee6c8,
    author: { name: turn.bot.user.displayName, icon: portrait(turn.service, 3) },
    fields: given.map((name) => ({ name, value: String(options.raw(name)), inline: true })),
    thumbnail: portrait(turn.service, 4),
    image: photo(turn.service, 3).fileUrl ?? undefined,
    footer: { text: 'Studio', icon: portrait(turn.service, 3) },
    timestamp: turn.service.clock.now(),
  }
  const components: ComponentRow[] = [
    {
      components: [
        { type: 2, style: 3, label: say('confirm'), emoji: '✅', custom_id: 'book:confirm' },
        { type: 2, style: 4, label: say('cancel'), custom_id: 'book:cancel' },
        { type: 2, style: 5, label: say('map'), url: 'https://studio.example/map' },
      ],
    },
  ]
  const interaction = { name: 'book', user: { name: nameOf(turn.me) } }
  answer(turn, title, { interaction, embeds: [embed], embedsFallback: true, components })
  return {}
}

function lunch(turn: Turn): BotCommandAnswer {
  const say = wordsOf(turn)
  // The value is the key in texts and not the label, because pressStudio looks the chosen values
  // up there again to write them out.
  const option = (key: keyof typeof texts, emoji: string) => ({ label: say(key), value: key, emoji })
  const components: ComponentRow[] = [
    {
      components: [
        {
          type: 3,
          custom_id: 'lunch:dish',
          placeholder: say('dish'),
          options: [
            option('stew', '🍲'),
            option('soup', '🥣'),
            { ...option('pizza', '🍕'), description: say('soldOut') },
          ],
        },
      ],
    },
    {
      components: [
        {
          type: 3,
          custom_id: 'lunch:extras',
          placeholder: say('extras'),
          min_values: 1,
          max_values: 2,
          options: [option('tea', '🍵'), option('salad', '🥗'), option('bread', '🫓')],
        },
      ],
    },
  ]
  const interaction = { name: 'lunch', user: { name: nameOf(turn.me) } }
  answer(turn, say('lunch'), { interaction, embeds: [{ title: say('lunch'), color: 0xfaa61a }], components })
  return {}
}

/**
 * Whispers twice under one id: first a thinking note, then the reply with the question quoted in
 * its embed. The reply is built at once, but sent after the delay, when the command has long
 * returned.
 */
function ask(turn: Turn, options: Fields): BotCommandAnswer {
  const question = options.text('question')
  const id = `ask-${turn.service.clock.now()}`
  const note = { id, app: true, senderName: turn.bot.user.displayName }
  whisper(turn, { ...note, thinking: true })
  const reply = {
    ...note,
    content: wordsOf(turn)('reply'),
    meta: { embeds: [{ description: question }] },
  }
  // unref keeps a waiting reply from holding the process open.
  setTimeout(() => whisper(turn, reply), THINKS_MS).unref()
  return {}
}

export function runStudio(turn: Turn, name: string, options: Fields): BotCommandAnswer {
  if (name === 'book') return book(turn, options)
  if (name === 'lunch') return lunch(turn)
  return name === 'ask' ? ask(turn, options) : { error: 'unknown_command' }
}

/**
 * Handles a press by the two halves of the custom id: 'book:confirm' gives subject 'book' and act
 * 'confirm'. A subject other than book or lunch counts as expired.
 */
export function pressStudio(
  turn: Turn,
  message: StoredMessage,
  customId: string,
  values: unknown[],
): BotCommandAnswer {
  const say = wordsOf(turn)
  const meta = message.meta ?? {}
  const [embed = {}] = meta.embeds ?? []
  const [subject, act = ''] = customId.split(':')
  if (subject === 'book') {
    // Every act but confirm is taken as a cancellation.
    const isOn = act === 'confirm'
    const description = `**${say(isOn ? 'confirmed' : 'cancelled')}** — ${nameOf(turn.me)}`
    const embeds = [{ ...embed, description, color: isOn ? 0x248046 : 0xda373c }]
    // Emptying the components takes the buttons away, so the booking is settled with one press.
    // The rest of the meta and of the embed, such as its fields, is carried over.
    change(turn, message, { ...meta, embeds, components: [] })
    return {}
  }
  if (subject !== 'lunch') return { error: 'expired' }
  // The menu still offers pizza, marked as sold out, so the refusal has to happen here, before the
  // message is changed.
  if (values.includes('pizza')) return { error: 'bad_values' }
  const name = say(act === 'dish' ? 'dish' : 'extras')
  const chosen = values.map((value) => say(value as keyof typeof texts)).join(' + ')
  // Drops the earlier field of the same menu before the new one is added, so a new choice replaces
  // the old: stew and then soup leaves soup alone. The other menu's field stays, and the menus
  // stay usable. Two extras are joined, as in "Tea + Bread".
  const others = embed.fields?.filter((field) => field.name !== name) ?? []
  const fields = [...others, { name, value: chosen, inline: true }]
  change(turn, message, { ...meta, embeds: [{ ...embed, fields }] })
  return {}
}
