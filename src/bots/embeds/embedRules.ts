import { isUploaded } from '@/core/isUploaded'
import type { Embed } from '@/core/protocol'
import { recordOrNull, textOf } from '@/core/unknownValues'
import { parseUtc } from '@/i18n/format'
import { amount, readOnce, records, shownText, words } from '../botFields'
import type { BotMessage } from '../usePress'

export type EmbedField = NonNullable<Embed['fields']>[number]

export const ownPicture = (value: unknown): string | undefined => (isUploaded(value) ? value : undefined)

/** An address that may be opened. */
export const safeHref = (value: unknown): string | undefined =>
  typeof value === 'string' && /^https?:\/\/[^\s<>"']+$/i.test(value) ? value : undefined

export const colorHex = (value: unknown): string | null =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 0xffffff
    ? `#${value.toString(16).padStart(6, '0')}`
    : null

function timeOf(value: unknown): string | undefined {
  const ms = amount(value)
  const time = ms === undefined ? parseUtc(textOf(value)) : new Date(ms)
  return time && !Number.isNaN(time.getTime()) ? time.toISOString() : undefined
}

const readEmbed = readOnce((raw): Embed => {
  const author = recordOrNull(raw.author)
  const footer = recordOrNull(raw.footer)
  return {
    title: words(raw.title),
    url: safeHref(raw.url),
    description: words(raw.description),
    color: amount(raw.color),
    author: author
      ? { name: shownText(author.name), url: safeHref(author.url), icon: ownPicture(author.icon) }
      : undefined,
    fields: records(raw.fields).map(({ name, value, inline }) => ({
      name: shownText(name),
      value: shownText(value),
      inline: Boolean(inline),
    })),
    thumbnail: ownPicture(raw.thumbnail),
    image: ownPicture(raw.image),
    footer: footer ? { text: shownText(footer.text), icon: ownPicture(footer.icon) } : undefined,
    timestamp: timeOf(raw.timestamp),
  }
})

const showsSomething = ({ title, description, author, fields, thumbnail, image, footer, timestamp }: Embed) =>
  Boolean(
    title ??
    description ??
    thumbnail ??
    image ??
    timestamp ??
    (author?.name || footer?.text || fields?.some(({ name, value }) => name || value)),
  )

/** The cards of a message that there is anything to see of. */
export function cardsOf({ meta }: Pick<BotMessage, 'meta'>): Embed[] {
  return records(recordOrNull(meta)?.embeds).map(readEmbed).filter(showsSomething)
}

/** Short fields share a row, the others have one of their own. */
export function fieldRows(fields: readonly EmbedField[] | undefined, perRow = 3): EmbedField[][] {
  const rows: EmbedField[][] = []
  let open: EmbedField[] | null = null
  for (const field of fields ?? []) {
    if (open && field.inline && open.length < perRow) {
      open.push(field)
      continue
    }
    const row = [field]
    rows.push(row)
    open = field.inline ? row : null
  }
  return rows
}
