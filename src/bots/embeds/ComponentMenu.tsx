import { useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import type { SelectComponent } from '@/core/protocol'
import { t } from '@/i18n/text'
import { openPopover } from '@/ui/popover/Popover'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { PICKER_WIDTH, PickerBox } from '../PickerBox'
import type { Presses } from '../usePress'
import { pickedLabel, togglePick } from './componentRules'

interface ComponentMenuProps extends Presses {
  menu: SelectComponent
  usable: boolean
}

/** A menu in a message. Picks that the bot has not taken are taken back. */
export function ComponentMenu({ menu, usable, busy, press }: ComponentMenuProps) {
  const { custom_id: id, options, placeholder, min_values: min = 1, max_values: max = 1 } = menu
  const [picked, setPicked] = useState(() =>
    options.filter((option) => option.default).map(({ value }) => value),
  )
  const taken = useRef(picked)
  const caption = pickedLabel(options, picked, t('bots.listJoiner'))

  const send = async (picks: string[]) => {
    setPicked(picks)
    if (await press(id, picks)) taken.current = picks
    else setPicked(taken.current)
  }

  const open = (anchor: PopoverAnchor) => {
    // The bot may have taken options away since.
    let picks = picked.filter((value) => options.some((option) => option.value === value))
    const pick = (value: string) => {
      picks = togglePick(picks, value, max)
      setPicked(picks)
      if (max > 1) popover.update({ items: rows() })
      else void send(picks)
    }
    const rows = (): PopoverItem[] => [
      ...options.map(({ value, label, emoji, description }) => ({
        key: `pick:${value}`,
        label: emoji ? `${emoji} ${label}` : label,
        hint: description,
        lines: 2,
        checked: picks.includes(value),
        keepOpen: max > 1,
        onPress: () => pick(value),
      })),
      ...(max > 1
        ? [
            {
              key: 'done',
              label: t('apps.done'),
              done: true,
              disabled: picks.length < min,
              onPress: () => void send(picks),
            },
          ]
        : []),
    ]
    const popover = openPopover({
      anchor,
      width: PICKER_WIDTH,
      items: rows(),
      accessibilityLabel: placeholder,
      onClose: () => setPicked(taken.current),
    })
  }

  return (
    <PickerBox
      caption={caption ?? placeholder ?? t('apps.pick')}
      isEmpty={caption === null}
      busy={busy !== null && busy === id}
      disabled={!usable || menu.disabled || busy !== null}
      onOpen={open}
      style={[styles.menu, (!usable || menu.disabled) && styles.off]}
    />
  )
}

const styles = StyleSheet.create({
  menu: { width: '100%' },
  off: { opacity: 0.5 },
})
