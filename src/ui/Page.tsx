import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { FormScroll } from '@/ui/fields/FormScroll'
import { PageHeader } from './PageHeader'
import { colors } from './theme'

interface PageProps {
  title: string
  /** In place of leaving the screen. */
  onBack?: () => void
  /** Behind the title. */
  right?: ReactNode
  children: ReactNode
}

/** A screen with a title over one column that scrolls. */
export function Page({ title, onBack, right, children }: PageProps) {
  const insets = useSafeAreaInsets()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={title} onBack={onBack}>
        {right}
      </PageHeader>
      <FormScroll contentContainerStyle={[styles.page, { paddingBottom: insets.bottom + 28 }]}>
        {children}
      </FormScroll>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  page: {
    width: '100%',
    maxWidth: 620,
    alignSelf: 'center',
    gap: 16,
    paddingHorizontal: 16,
    paddingTop: 4,
  },
})
