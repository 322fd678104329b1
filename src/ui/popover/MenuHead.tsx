import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, shadows, textStyles } from '../theme'

interface MenuHeadProps {
  /** Of the menu. */
  width: number
  picture: ReactNode
  name: string
  /** '' for none. */
  hint: string
}

/** Stands above a menu and tells whom or what it is for. */
export function MenuHead({ width, picture, name, hint }: MenuHeadProps) {
  return (
    <View style={[styles.head, { width }]}>
      {picture}
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {hint !== '' && <OneLine style={[styles.hint, textAt('left', writtenDir(hint))]}>{hint}</OneLine>}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 9,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.menu,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...textStyles.label, fontFamily: fonts.bold, color: colors.textHeading },
  hint: { ...textStyles.hint, color: colors.textMuted },
})
