import { Component, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { PageHeader } from '@/ui/PageHeader'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

function BrokenScreen({ onRetry }: { onRetry: () => void }) {
  const insets = useSafeAreaInsets()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('common.error')} />
      <PressScale accessibilityRole="button" onPress={onRetry} style={styles.retry}>
        <AppText style={styles.label}>{t('common.retry')}</AppText>
      </PressScale>
    </View>
  )
}

/** An error while drawing takes down one screen, not the app. */
export class ScreenBoundary extends Component<{ children: ReactNode }, { broken: boolean }> {
  override state = { broken: false }

  static getDerivedStateFromError() {
    return { broken: true }
  }

  override render() {
    if (!this.state.broken) return this.props.children
    return <BrokenScreen onRetry={() => this.setState({ broken: false })} />
  }
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  retry: {
    alignSelf: 'center',
    marginTop: 24,
    paddingHorizontal: 24,
    paddingVertical: 12,
    borderRadius: 14,
    backgroundColor: colors.bgTertiary,
  },
  label: { ...textStyles.label, fontFamily: fonts.bold, color: colors.accent },
})
