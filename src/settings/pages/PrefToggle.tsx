import { setPrefs, usePrefs } from '@/core/prefs'
import type { Prefs } from '@/core/prefsRules'
import { t, type TextKey } from '@/i18n/text'
import { ToggleRow } from '../kit/ToggleRow'

type Flag = { [Name in keyof Prefs]: Prefs[Name] extends boolean ? Name : never }[keyof Prefs]
/** A text that has another one explaining it. */
type Described = { [Key in TextKey]: `${Key}Desc` extends TextKey ? Key : never }[TextKey]

/** Switches one preference of this phone. */
export function PrefToggle({ name, label, last }: { name: Flag; label: Described; last?: boolean }) {
  const value = usePrefs((prefs) => prefs[name])
  return (
    <ToggleRow
      title={t(label)}
      desc={t(`${label}Desc` as const)}
      value={value}
      onChange={(on) => setPrefs({ [name]: on })}
      last={last}
    />
  )
}
