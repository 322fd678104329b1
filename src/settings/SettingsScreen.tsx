import { useEffect, useRef, useState } from 'react'
import { type LangPref, setLangPref, useLangPref } from '@/i18n/language'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { haptic } from '@/ui/haptics'
import { ChoiceSheet, type SheetChoice } from './ChoiceSheet'
import { SettingsItem } from './SettingsItem'
import { SettingsGroup, SettingsPage } from './SettingsPage'

const SHEET_CLOSE_DELAY_MS = 180

const languages = (): SheetChoice<LangPref>[] => [
  { value: 'auto', label: t('lang.auto'), hint: t('lang.autoHint') },
  { value: 'fa', label: t('lang.fa') },
  { value: 'en', label: t('lang.en') },
]

/** The new language waits until its sheet is gone, since it rebuilds every screen. */
function LanguageItem() {
  const stored = useLangPref()
  const [open, setOpen] = useState(false)
  const [picked, setPicked] = useState<LangPref | null>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(closing.current), [])
  const choices = languages()

  const pick = (value: LangPref) => {
    clearTimeout(closing.current)
    setPicked(value)
    if (value === stored) return setOpen(false)
    haptic('select')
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
  return (
    <SettingsPage title={t('settings.title')}>
      <SettingsGroup>
        <LanguageItem />
      </SettingsGroup>
      <SettingsGroup>
        <SettingsItem
          last
          danger
          icon="logout"
          label={t('settings.logout')}
          onPress={() => void useChat.getState().logout()}
        />
      </SettingsGroup>
    </SettingsPage>
  )
}
