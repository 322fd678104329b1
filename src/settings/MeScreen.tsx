import { useRouter } from 'expo-router'
import { t } from '@/i18n/text'
import { SettingsItem } from './SettingsItem'
import { SettingsGroup, SettingsPage } from './SettingsPage'

/** So far only the way into the settings. */
export function MeScreen() {
  const router = useRouter()
  return (
    <SettingsPage title={t('me.title')}>
      <SettingsGroup>
        <SettingsItem
          last
          icon="settings"
          label={t('me.settings')}
          onPress={() => router.push('/settings')}
        />
      </SettingsGroup>
    </SettingsPage>
  )
}
