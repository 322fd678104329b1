import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'

interface CardProps {
  title?: string
  /** At the end of the title's line. */
  right?: ReactNode
  /** Rows bring their own room; anything else needs some. */
  padded?: boolean
  children: ReactNode
}

/** Settings that belong together. */
export function Card({ title, right, padded = false, children }: CardProps) {
  return (
    <View style={styles.card}>
      {(title !== undefined || right != null) && (
        <View style={[styles.head, readingRow()]}>
          <AppText accessibilityRole={title ? 'header' : undefined} style={styles.title}>
            {title ?? ''}
          </AppText>
          {right}
        </View>
      )}
      <View style={[styles.box, padded && styles.padded]}>{children}</View>
    </View>
  )
}

const styles = StyleSheet.create({
  card: { gap: 8 },
  head: { alignItems: 'center', gap: 12, paddingHorizontal: 4 },
  title: {
    ...textStyles.note,
    fontFamily: fonts.semibold,
    flex: 1,
    color: colors.textSecondary,
  },
  box: {
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    borderRadius: 16,
    backgroundColor: colors.bgSecondary,
  },
  padded: { padding: 14 },
})
