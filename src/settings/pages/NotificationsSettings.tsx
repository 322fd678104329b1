import { playMessagePop } from '@/alerts/messageAlerts'
import { t, type TextKey } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { useContacts } from '@/messaging/people/contactsStore'
import { usePushStatus } from '@/push/pushRegistration'
import type { PushStatus } from '@/push/pushRegistrationRules'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { Card } from '../kit/Card'
import { LinkButton } from '../kit/LinkButton'
import { Note } from '../kit/Note'
import { SettingsPage } from '../kit/SettingsPage'
import { ToggleRow } from '../kit/ToggleRow'
import { saveProfileSetting } from '../saveProfileSetting'
import { MutedList } from './MutedList'
import { PhoneCard } from './PhoneCard'
import { PrefToggle } from './PrefToggle'

const PUSH_TEXTS: Partial<Record<PushStatus | 'idle', TextKey>> = {
  registered: 'push.on',
  current: 'push.on',
  'no-services': 'push.noServices',
  off: 'push.off',
  unavailable: 'push.off',
  'no-token': 'push.off',
}

function JoinNotice() {
  const areContactsOn = useContacts((state) => state.available)
  const isOn = useChat((state) => state.user?.contactJoinNotify !== false)
  if (!areContactsOn) return null
  return (
    <Card title={t('contacts.title')}>
      <ToggleRow
        last
        title={t('contacts.joinNotify')}
        desc={t('contacts.joinNotifyDesc')}
        value={isOn}
        onChange={(on) => void saveProfileSetting('contactJoinNotify', on)}
      />
    </Card>
  )
}

export function NotificationsSettings() {
  const pushText = usePushStatus(({ status }) => PUSH_TEXTS[status])
  const sample = (
    <LinkButton
      label={t('notif.playSample')}
      icon={<Icon name="volume" size={15} color={colors.accent} />}
      onPress={playMessagePop}
    />
  )
  return (
    <SettingsPage title={t('notif.title')} desc={t('notif.desc')}>
      <PhoneCard />
      <Card title={t('notif.messages')} right={sample}>
        <PrefToggle name="messageSound" label="notif.messageSound" />
        <PrefToggle last name="messageVibrate" label="notif.messageVibrate" />
      </Card>
      <Note>{t('notif.messagesNote')}</Note>
      <JoinNotice />
      <Note>{t('notif.systemNote')}</Note>
      <Card title={t('notif.calls')}>
        <PrefToggle name="callSounds" label="notif.callSound" />
        <PrefToggle name="ringVibrate" label="notif.ringVibrate" />
        <PrefToggle last name="voiceStateSounds" label="notif.voiceStateSounds" />
      </Card>
      {pushText && <Note>{t(pushText)}</Note>}
      <Card title={t('notif.app')}>
        <PrefToggle last name="logoSound" label="notif.logoSound" />
      </Card>
      <Card title={t('notif.muted')}>
        <MutedList />
      </Card>
      <Note>{t('notif.mutedNote')}</Note>
    </SettingsPage>
  )
}
