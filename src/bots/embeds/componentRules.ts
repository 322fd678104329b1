import type { ButtonComponent, ComponentRow, SelectComponent } from '@/core/protocol'
import { recordOrNull, textOf } from '@/core/unknownValues'
import { amount, readOnce, records, shownText, words } from '../botFields'
import type { BotMessage } from '../usePress'
import { safeHref } from './embedRules'

type MenuOption = SelectComponent['options'][number]

const STYLES = ['primary', 'secondary', 'success', 'danger', 'link'] as const
type ButtonStyle = (typeof STYLES)[number]

/** By the numbers of the service, from 1 on. */
export const buttonStyle = (style = 2): ButtonStyle => STYLES[style - 1] ?? 'secondary'

const BUTTON = 2
const MENU = 3

const readButton = (raw: Record<string, unknown>): ButtonComponent => ({
  type: BUTTON,
  style: amount(raw.style) as ButtonComponent['style'],
  label: words(raw.label),
  emoji: words(raw.emoji),
  custom_id: textOf(raw.custom_id),
  url: safeHref(raw.url),
  disabled: Boolean(raw.disabled),
})

/** Two options of one value could not be told apart. */
function readOptions(raw: unknown): MenuOption[] {
  const options = new Map<string, MenuOption>()
  for (const item of records(raw)) {
    const value = textOf(item.value)
    const label = words(item.label) ?? shownText(value)
    if (!label || options.has(value)) continue
    const { description, emoji } = item
    options.set(value, {
      label,
      value,
      description: words(description),
      emoji: words(emoji),
      default: Boolean(item.default),
    })
  }
  return [...options.values()]
}

const readMenu = (raw: Record<string, unknown>): SelectComponent => ({
  type: MENU,
  custom_id: textOf(raw.custom_id),
  placeholder: words(raw.placeholder),
  min_values: amount(raw.min_values) ?? 1,
  max_values: amount(raw.max_values) ?? 1,
  disabled: Boolean(raw.disabled),
  options: readOptions(raw.options),
})

const readRow = readOnce((raw): ComponentRow => ({
  components: records(raw.components).flatMap((part) => {
    if (part.type === BUTTON) return readButton(part)
    return part.type === MENU ? readMenu(part) : []
  }),
}))

/** The buttons and menus of a message, row by row. */
export const rowsOf = ({ meta }: Pick<BotMessage, 'meta'>): ComponentRow[] =>
  records(recordOrNull(meta)?.components)
    .map(readRow)
    .filter(({ components }) => components.length > 0)

/** A full menu takes nothing new until something is taken out. */
export function togglePick(picked: readonly string[], value: string, max: number): string[] {
  if (max <= 1) return [value]
  if (picked.includes(value)) return picked.filter((other) => other !== value)
  return picked.length < max ? [...picked, value] : [...picked]
}

/** null when nothing is picked. */
export const pickedLabel = (
  options: readonly MenuOption[],
  picked: readonly string[],
  joiner: string,
): string | null =>
  options
    .filter(({ value }) => picked.includes(value))
    .map(({ label }) => label)
    .join(joiner) || null
