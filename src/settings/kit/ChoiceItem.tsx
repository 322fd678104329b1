import { type ReactNode, useEffect, useRef, useState } from 'react'
import { haptic } from '@/ui/haptics'
import type { IconName } from '@/ui/iconPaths'
import { ChoiceSheet, type SheetChoice } from './ChoiceSheet'
import { SettingsItem } from './SettingsItem'

/** Long enough to see the mark move to the new choice. */
const SHEET_CLOSE_DELAY_MS = 180

interface ChoiceItemProps<Value extends string> {
  icon: IconName
  mark?: ReactNode
  label: string
  description: string
  choices: readonly SheetChoice<Value>[]
  /** What is shown as set. */
  value: Value
  /** What is set, where that may be nothing yet. */
  stored?: Value | null
  onPick: (value: Value) => void
  /** Waits until the sheet is gone, for what rebuilds the screen under it. */
  waits?: boolean
  last?: boolean
}

/** A row that shows one of a few values, and a sheet to pick another one. */
export function ChoiceItem<Value extends string>(props: ChoiceItemProps<Value>) {
  const { label, choices, value, stored = value, onPick, waits = false } = props
  const [isOpen, setOpen] = useState(false)
  const [picked, setPicked] = useState<Value | null>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(closing.current), [])

  const pick = (next: Value) => {
    clearTimeout(closing.current)
    if (waits) setPicked(next)
    if (next === stored) return setOpen(false)
    haptic('select')
    closing.current = setTimeout(() => setOpen(false), SHEET_CLOSE_DELAY_MS)
    if (!waits) onPick(next)
  }
  const closed = () => {
    setPicked(null)
    if (picked && picked !== stored) onPick(picked)
  }

  return (
    <>
      <SettingsItem
        icon={props.icon}
        mark={props.mark}
        label={label}
        value={choices.find((choice) => choice.value === value)?.label}
        last={props.last}
        onPress={() => setOpen(true)}
      />
      <ChoiceSheet
        visible={isOpen}
        title={label}
        description={props.description}
        choices={choices}
        value={picked ?? value}
        onPick={pick}
        onClose={() => setOpen(false)}
        onClosed={closed}
      />
    </>
  )
}
