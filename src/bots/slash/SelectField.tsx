import type { AppOption } from '@/core/protocol'
import { t } from '@/i18n/text'
import { openPopover } from '@/ui/popover/Popover'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { PICKER_WIDTH, PickerBox } from '../PickerBox'
import { fieldLook } from './fieldLook'
import type { Picks } from './optionPicks'
import type { FormValue } from './optionRules'

interface SelectFieldProps {
  option: AppOption
  value: FormValue | undefined
  picks: Picks
  /** The service or the form says that this one is wrong. */
  bad: boolean
  onChange: (value: FormValue | undefined) => void
}

/** A field of a form whose value is picked from a list. */
export function SelectField({ option, value, picks, bad, onChange }: SelectFieldProps) {
  const { list, loading, load } = picks
  const picked = list.find(({ id }) => id === value)
  const nothing = t(option.required ? 'apps.pick' : 'apps.none')
  const caption = picked?.label ?? nothing

  const open = (anchor: PopoverAnchor) => {
    if (load) return load()
    const rows = list.map(({ id, label }) => ({
      label,
      lines: 1,
      checked: id === value,
      onPress: () => onChange(id),
    }))
    const none = { label: nothing, checked: !picked, onPress: () => onChange(undefined) }
    openPopover({
      anchor,
      width: PICKER_WIDTH,
      items: option.required ? rows : [none, ...rows],
      accessibilityLabel: option.name,
    })
  }

  return (
    <PickerBox
      caption={caption}
      label={`${option.name}: ${caption}`}
      isEmpty={!picked}
      busy={loading}
      disabled={loading}
      onOpen={open}
      style={bad && fieldLook.bad}
    />
  )
}
