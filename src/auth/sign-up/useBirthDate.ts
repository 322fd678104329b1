import { useState } from 'react'
import { getLang } from '@/i18n/language'
import { t, type TextKey } from '@/i18n/text'
import {
  type BirthPick,
  type Calendar,
  calendarFor,
  NOTHING_PICKED,
  type PickResult,
  pickWith,
  readPick,
} from './birthDateRules'

export interface BirthDate {
  cal: Calendar
  pick: BirthPick
  set: (part: keyof BirthPick, value: number) => void
  /** The Gregorian date, once somebody old enough has picked it. */
  iso: string | null
  /** What is wrong with the pick. What is only missing is held back until it is asked for. */
  note: TextKey | null
  /** Asks for the whole date, and gives the text of what is wrong. */
  problem: () => string | null
}

const PROBLEMS: Readonly<Record<PickResult['state'], TextKey | null>> = {
  empty: 'auth.birthNeeded',
  partial: 'auth.birthNeeded',
  bad: 'auth.birthBad',
  young: 'auth.birthYoung',
  ok: null,
}

export function useBirthDate(): BirthDate {
  const [cal] = useState(() => calendarFor(getLang()))
  const [pick, setPick] = useState(NOTHING_PICKED)
  const [touched, setTouched] = useState(false)
  const { state, iso } = readPick(cal, pick)
  const problem = PROBLEMS[state]
  const isOpen = state === 'empty' || state === 'partial'

  return {
    cal,
    pick,
    set: (part, value) => setPick((now) => pickWith(cal, now, part, value)),
    iso: state === 'ok' && iso ? iso : null,
    note: isOpen && !touched ? null : problem,
    problem() {
      if (problem) setTouched(true)
      return problem && t(problem)
    },
  }
}
