import { StyleSheet } from 'react-native'
import { FIELD_ICON_W, FIELD_PAD } from '@/auth/mascot/mascotRules'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, fonts, ofSize, textStyles } from '@/ui/theme'
import { authColors, noteColors, type Tone } from './authColors'

export const authStyles = StyleSheet.create({
  fill: { flex: 1, minWidth: 0 },
  input: {
    ...textStyles.field,
    flex: 1,
    minWidth: 0,
    height: '100%',
    // A phone would add padding of its own.
    paddingVertical: 0,
    paddingHorizontal: 0,
    color: colors.textPrimary,
  },
  /** Goes over `input`. */
  code: {
    fontFamily: fonts.semibold,
    fontSize: textStyles.title.fontSize,
    letterSpacing: 6,
    textAlign: 'center',
  },
  /** Makes up for the icon, so that a code stands in the middle of its field. */
  iconLeft: { paddingRight: FIELD_ICON_W - FIELD_PAD },
  iconRight: { paddingLeft: FIELD_ICON_W - FIELD_PAD },
  /** Goes over `input` in a tall field. */
  lines: { height: 'auto', marginTop: 12, marginBottom: 10, lineHeight: 24, textAlignVertical: 'top' },
  error: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    marginTop: 14,
    color: authColors.error,
    textAlign: 'center',
  },
  note: { ...textStyles.note, lineHeight: 22, color: colors.textSecondary },
  noteTitle: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textPrimary },
  muted: { fontFamily: fonts.regular, ...ofSize(11.5), color: colors.textMuted },
  footer: { ...textStyles.body, marginTop: 26, color: colors.textSecondary, textAlign: 'center' },
  footerLink: { color: colors.link, fontFamily: fonts.extrabold },
})

/** For one-time and recovery codes. */
export const codeStyle = () => [
  authStyles.input,
  authStyles.code,
  langDir() === 'rtl' ? authStyles.iconRight : authStyles.iconLeft,
  dirStyle('ltr'),
]

export const toneBox = (tone: Tone) => ({
  backgroundColor: noteColors[tone].fill,
  borderColor: noteColors[tone].edge,
})
