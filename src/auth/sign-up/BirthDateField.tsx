import { useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { authColors } from '@/auth/authColors'
import { AuthLabel } from '@/auth/AuthField'
import { authStyles } from '@/auth/authStyles'
import { dirStyle, langDir } from '@/i18n/direction'
import { localDigits, t, type TextKey } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { measureAnchor } from '@/ui/popover/anchor'
import { openPopover } from '@/ui/popover/Popover'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { type BirthPick, GREGORIAN_MONTHS, JALALI_MONTHS, monthLength, yearsFor } from './birthDateRules'
import type { BirthDate } from './useBirthDate'

type Part = keyof BirthPick

interface BirthDateFieldProps {
  birth: BirthDate
  busy: boolean
}

const PARTS = {
  d: { name: 'auth.birthDay', share: 1, menu: 150 },
  m: { name: 'auth.birthMonth', share: 1.5, menu: 190 },
  y: { name: 'auth.birthYear', share: 1.2, menu: 150 },
} as const satisfies Record<Part, { name: TextKey; share: number; menu: number }>

/** From left to right. */
const ORDER = { jalali: ['y', 'm', 'd'], gregorian: ['m', 'd', 'y'] } as const

/** Takes the date of birth in the calendar of the reader. */
export function BirthDateField({ birth, busy }: BirthDateFieldProps) {
  const { cal, note } = birth
  return (
    <>
      <AuthLabel icon={<Icon name="cake" size={15} color={colors.textSecondary} />}>
        {t('auth.birthDate')}
      </AuthLabel>
      <View style={styles.boxes}>
        {ORDER[cal].map((part) => (
          <PartBox key={part} part={part} birth={birth} busy={busy} />
        ))}
      </View>
      <AppText accessibilityLiveRegion="polite" style={[authStyles.muted, styles.note, note && styles.wrong]}>
        {t(note ?? 'auth.birthHint')}
      </AppText>
    </>
  )
}

function choicesOf(part: Part, { cal, pick }: BirthDate): number[] {
  if (part === 'y') return yearsFor(cal)
  return Array.from({ length: part === 'm' ? 12 : monthLength(cal, pick.y, pick.m) }, (_, i) => i + 1)
}

function PartBox({ part, birth, busy }: BirthDateFieldProps & { part: Part }) {
  const box = useRef<View>(null)
  const { name, share, menu } = PARTS[part]
  const months = birth.cal === 'jalali' ? JALALI_MONTHS : GREGORIAN_MONTHS
  const textOf = (value: number) => (part === 'm' ? (months[value - 1] ?? '') : localDigits(value))
  const picked = birth.pick[part]
  const text = picked === null ? null : textOf(picked)

  async function choose(): Promise<void> {
    const anchor = await measureAnchor(box.current)
    if (!anchor) return
    openPopover({
      anchor,
      width: menu,
      accessibilityLabel: t(name),
      items: choicesOf(part, birth).map((value) => ({
        key: String(value),
        label: textOf(value),
        checked: value === picked,
        onPress: () => birth.set(part, value),
      })),
    })
  }

  return (
    <View ref={box} collapsable={false} style={{ flex: share }}>
      <PressScale
        scaleTo={0.97}
        accessibilityRole="button"
        accessibilityLabel={text === null ? t(name) : `${t(name)}: ${text}`}
        disabled={busy}
        onPress={() => void choose()}
        style={styles.box}
      >
        <OneLine style={[styles.text, text === null && styles.empty, dirStyle(langDir())]}>
          {text ?? t(name)}
        </OneLine>
        <Icon name="chevron-down" size={14} color={colors.textMuted} />
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  boxes: { flexDirection: 'row', gap: 6 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 2,
    height: 50,
    paddingHorizontal: 9,
    borderRadius: 15,
    borderWidth: 1,
    borderColor: authColors.fieldEdge,
    backgroundColor: authColors.field,
  },
  text: { ...textStyles.note, fontFamily: fonts.medium, flexShrink: 1, color: colors.textPrimary },
  empty: { color: colors.textMuted, fontFamily: fonts.regular },
  note: { marginTop: 8 },
  wrong: { color: authColors.broken },
})
