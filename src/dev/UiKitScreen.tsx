import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useLang, useLangStore } from '@/i18n/language'
import { colors, textStyles } from '@/ui/theme'
import { AvatarSection } from './AvatarSection'
import { BotSection } from './BotSection'
import { BubbleSection } from './BubbleSection'
import { ComposerSection } from './ComposerSection'
import { DevButton } from './DevParts'
import { DialogSection } from './DialogSection'
import { IconSection } from './IconSection'
import { MascotSection } from './MascotSection'
import { MenuSection } from './MenuSection'
import { MotionSection } from './MotionSection'
import { PanelSection } from './PanelSection'
import { PartSection } from './PartSection'
import { SheetSection } from './SheetSection'
import { SplashSection } from './SplashSection'
import { ToastSection } from './ToastSection'

const sections = [
  BubbleSection,
  ComposerSection,
  BotSection,
  ToastSection,
  AvatarSection,
  SplashSection,
  MascotSection,
  SheetSection,
  DialogSection,
  PanelSection,
  MenuSection,
  PartSection,
  MotionSection,
  IconSection,
]

/** Every component of the kit in its states, for the eye and for the browser tests. */
export function UiKitScreen() {
  const insets = useSafeAreaInsets()
  const lang = useLang()
  const other = lang === 'fa' ? 'en' : 'fa'
  return (
    <ScrollView
      testID="ui-kit"
      style={styles.screen}
      contentContainerStyle={[styles.content, { paddingTop: insets.top + 12 }]}
    >
      <View style={styles.bar}>
        <Text style={styles.title}>UI kit</Text>
        <DevButton
          testID="ui-kit-lang"
          label={other === 'fa' ? 'فارسی' : 'English'}
          onPress={() => useLangStore.setState({ lang: other })}
        />
      </View>
      {sections.map((Part, place) => (
        <Part key={place} />
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  content: { paddingHorizontal: 16, paddingBottom: 60 },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { ...textStyles.display, color: colors.textHeading },
})
