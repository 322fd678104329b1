import { useRouter } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { dirStyle, langDir } from '@/i18n/direction'
import { type LangPref, setLangPref, useLangPref } from '@/i18n/language'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chatStore'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/PressScale'
import { colors, fonts } from '@/ui/theme'
import { ChoiceSheet, type SheetChoice } from './ChoiceSheet'
import { SettingsItem } from './SettingsItem'

const SHEET_CLOSE_DELAY_MS = 180

const languages = (): SheetChoice<LangPref>[] => [
  { value: 'auto', label: t('lang.auto'), hint: t('lang.autoHint') },
  { value: 'fa', label: t('lang.fa') },
  { value: 'en', label: t('lang.en') },
]

/** The new language waits until its sheet is gone, since it builds every screen anew. */
function LanguageItem() {
  const stored = useLangPref()
  const [open, setOpen] = useState(false)
  const [picked, setPicked] = useState<LangPref | null>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(closing.current), [])
  const choices = languages()

  const pick = (value: LangPref) => {
    if (value === stored) return setOpen(false)
    haptic('select')
    setPicked(value)
    clearTimeout(closing.current)
    closing.current = setTimeout(() => setOpen(false), SHEET_CLOSE_DELAY_MS)
  }
  const apply = () => {
    setPicked(null)
    if (picked && picked !== stored) setLangPref(picked)
  }

  return (
    <>
      <SettingsItem
        last
        icon="language"
        label={t('lang.title')}
        value={choices.find(({ value }) => value === stored)?.label}
        onPress={() => setOpen(true)}
      />
      <ChoiceSheet
        visible={open}
        title={t('lang.title')}
        description={t('settings.languageDesc')}
        choices={choices}
        value={picked ?? stored}
        onPick={pick}
        onClose={() => setOpen(false)}
        onClosed={apply}
      />
    </>
  )
}

export function SettingsScreen() {
  const router = useRouter()
  const insets = useSafeAreaInsets()
  const back = () => (router.canGoBack() ? router.back() : router.replace('/'))

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <View style={styles.header}>
        <PressScale
          scaleTo={0.9}
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={t('settings.back')}
          onPress={back}
          style={styles.back}
        >
          <Icon name="back" size={24} />
        </PressScale>
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, dirStyle(langDir())]}>
          {t('settings.title')}
        </Text>
      </View>
      <ScrollView contentContainerStyle={[styles.page, { paddingBottom: insets.bottom + 24 }]}>
        <View style={styles.group}>
          <LanguageItem />
        </View>
        <View style={styles.group}>
          <SettingsItem
            last
            danger
            icon="logout"
            label={t('settings.logout')}
            onPress={() => void useChat.getState().logout()}
          />
        </View>
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, height: 56, paddingHorizontal: 8 },
  back: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, color: colors.textHeading, fontFamily: fonts.bold, fontSize: 19, textAlign: 'left' },
  page: { width: '100%', maxWidth: 640, alignSelf: 'center', gap: 16, paddingHorizontal: 14, paddingTop: 8 },
  group: { borderRadius: 16, overflow: 'hidden', backgroundColor: colors.bgTertiary },
})
