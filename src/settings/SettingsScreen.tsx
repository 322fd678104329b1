import type { Href } from 'expo-router'
import { patchAccount } from '@/accounts/accountRecord'
import { openPrivacyPolicy } from '@/auth/openPrivacyPolicy'
import type { Presence, User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { getSocket } from '@/core/service/socket'
import { type LangPref, setLangPref, useLangPref } from '@/i18n/language'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { useOpenScreen } from '@/ui/openGates'
import { colors } from '@/ui/theme'
import { AccountsGroup } from './home/AccountsGroup'
import { ContactsGroup } from './home/ContactsGroup'
import { OwnCard } from './home/OwnCard'
import { statusChoices, statusLook } from './home/statusChoices'
import { VersionFooter } from './home/VersionFooter'
import { ChoiceItem } from './kit/ChoiceItem'
import type { SheetChoice } from './kit/ChoiceSheet'
import { Dot } from './kit/Dot'
import { SettingsGroup } from './kit/SettingsGroup'
import { SettingsItem } from './kit/SettingsItem'
import { SettingsPage } from './kit/SettingsPage'

const languages = (): SheetChoice<LangPref>[] => [
  { value: 'auto', label: t('lang.auto'), hint: t('lang.autoHint') },
  { value: 'fa', label: t('lang.fa') },
  { value: 'en', label: t('lang.en') },
]

/** Goes out both ways and is not taken back: the service tells what it made of it. */
function saveStatus({ id }: User, status: Presence): void {
  patchAccount(id, { status })
  getSocket()?.emit('user:setStatus', { status })
  api.updateProfile({ status }).catch(() => {})
}

function StatusItem({ user }: { user: User | null }) {
  const look = statusLook(user?.status)
  return (
    <ChoiceItem
      icon="clock"
      mark={<Dot color={look.color} size={12} />}
      label={t('settings.status')}
      description={t('settings.statusDesc')}
      choices={statusChoices()}
      value={look.value}
      stored={user?.status ?? null}
      onPick={(status) => user && saveStatus(user, status)}
    />
  )
}

export function SettingsScreen() {
  const openScreen = useOpenScreen()
  const user = useChat((state) => state.user)
  const language = useLangPref()
  const open = (screen: Href) => () => openScreen(screen)
  return (
    <SettingsPage title={t('settings.title')}>
      {user && <OwnCard user={user} onPress={open('/profile')} />}
      <AccountsGroup />
      <SettingsGroup>
        <SettingsItem icon="user" label={t('settings.profileAccount')} onPress={open('/profile')} />
        <StatusItem user={user} />
        <SettingsItem last icon="shield" label={t('sec.title')} onPress={open('/settings-privacy')} />
      </SettingsGroup>
      <ContactsGroup />
      <SettingsGroup>
        <SettingsItem
          icon="bell"
          label={t('settings.notifications')}
          onPress={open('/settings-notifications')}
        />
        <SettingsItem icon="mic" label={t('settings.voice')} onPress={open('/settings-voice')} />
        <SettingsItem
          icon="palette"
          label={t('settings.appearance')}
          onPress={open('/settings-appearance')}
        />
        <ChoiceItem
          last
          waits
          icon="language"
          label={t('lang.title')}
          description={t('settings.languageDesc')}
          choices={languages()}
          value={language}
          onPick={setLangPref}
        />
      </SettingsGroup>
      <SettingsGroup>
        <SettingsItem icon="bug" label={t('report.title')} onPress={open('/report')} />
        <SettingsItem
          last
          icon="info"
          label={t('privacy.policy')}
          right={<Icon name="open-link" size={17} color={colors.textMuted} />}
          onPress={() => openPrivacyPolicy()}
        />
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
      <VersionFooter />
    </SettingsPage>
  )
}
