import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'

interface EntryRowProps {
  /** A picture or a tile. */
  mark: ReactNode
  name: string
  note?: string
  /** It is in use right now. */
  live?: boolean
  /** More of its kind follow below a line. */
  lined?: boolean
  /** What can be done with it. */
  children?: ReactNode
}

/** Somebody or something that the user has put on a list, and the way off it. */
export function EntryRow({ mark, name, note, live = false, lined = false, children }: EntryRowProps) {
  return (
    <View style={[styles.row, lined && styles.line]}>
      {mark}
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {Boolean(note) && (
          <AppText numberOfLines={2} side="left" style={[styles.note, live && styles.live]}>
            {note}
          </AppText>
        )}
      </View>
      {children}
    </View>
  )
}

/** For what has no picture. */
export const EntryTile = ({ live = false, children }: { live?: boolean; children: ReactNode }) => (
  <View style={[styles.tile, live && styles.liveTile]}>{children}</View>
)

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  line: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.border },
  words: { flex: 1, minWidth: 0, gap: 2 },
  name: { ...textStyles.label, color: colors.textPrimary },
  note: { ...textStyles.note, color: colors.textMuted },
  live: { color: colors.accent },
  tile: {
    width: 36,
    height: 36,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.bgTertiary,
  },
  liveTile: { backgroundColor: colors.accentSoft },
})
