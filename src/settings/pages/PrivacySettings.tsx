import { type Href, useFocusEffect } from 'expo-router'
import { useCallback, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { patchAccount, refreshQuietly } from '@/accounts/accountRecord'
import type { User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { t, type TextKey } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { ForwardMark } from '@/ui/ForwardMark'
import { useOpenScreen } from '@/ui/openGates'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { Card } from '../kit/Card'
import { ChoiceBlock } from '../kit/ChoiceBlock'
import { Note } from '../kit/Note'
import { Row } from '../kit/Row'
import { SettingsPage } from '../kit/SettingsPage'
import { ToggleRow } from '../kit/ToggleRow'
import { saveProfileSetting } from '../saveProfileSetting'
import { BlockedCard } from './BlockedCard'

const EVERYONE = { value: 'everyone', label: 'sec.everyone' } as const
const FRIENDS = { value: 'friends', label: 'sec.friends' } as const
const NOBODY = { value: 'nobody', label: 'sec.nobody' } as const

const callPrivacyOf = ({ callPrivacy, blockCalls }: User): User['callPrivacy'] =>
  callPrivacy || (blockCalls ? 'nobody' : 'everyone')

async function saveCalls(value: User['callPrivacy']): Promise<void> {
  const id = useChat.getState().user?.id
  // An older flag that says the same.
  if ((await saveProfileSetting('callPrivacy', value)) && id)
    patchAccount(id, { blockCalls: value === 'nobody' })
}

function ReachCard({ user }: { user: User }) {
  return (
    <Card title={t('sec.whoCan')}>
      <ChoiceBlock
        title={t('sec.calls')}
        desc={t('sec.callsDesc')}
        value={callPrivacyOf(user)}
        options={[EVERYONE, FRIENDS, NOBODY]}
        onChange={(value) => void saveCalls(value)}
      />
      <ChoiceBlock
        title={t('sec.groups')}
        desc={t('sec.groupsDesc')}
        value={user.groupAddPrivacy || 'friends'}
        options={[FRIENDS, NOBODY]}
        onChange={(value) => void saveProfileSetting('groupAddPrivacy', value)}
      />
      <ChoiceBlock
        title={t('sec.phone')}
        desc={t(user.phone ? 'sec.phoneDesc' : 'sec.phoneNone')}
        value={user.phoneVisibility || 'nobody'}
        options={[NOBODY, FRIENDS, EVERYONE]}
        onChange={(value) => void saveProfileSetting('phoneVisibility', value)}
      />
      <ToggleRow
        last
        title={t('poke.setting')}
        value={user.pokes !== false}
        onChange={(on) => void saveProfileSetting('pokes', on)}
      />
    </Card>
  )
}

function MessagesCard({ user }: { user: User }) {
  return (
    <Card title={t('sec.messages')}>
      <ChoiceBlock
        title={t('sec.dm')}
        desc={t('sec.dmDesc')}
        value={user.dmPrivacy || 'everyone'}
        options={[EVERYONE, { value: 'friends', label: 'sec.friendsOnly' }]}
        onChange={(value) => void saveProfileSetting('dmPrivacy', value)}
      />
      <ToggleRow
        title={t('sec.readReceipts')}
        desc={t('sec.readReceiptsDesc')}
        value={user.readReceipts !== false}
        onChange={(on) => void saveProfileSetting('readReceipts', on)}
      />
      <ChoiceBlock
        last
        title={t('sec.friendRequests')}
        desc={t('sec.friendRequestsDesc')}
        value={user.friendRequestPrivacy || 'everyone'}
        options={[EVERYONE, { value: 'mutual', label: 'sec.friendReqMutual' }, NOBODY]}
        onChange={(value) => void saveProfileSetting('friendRequestPrivacy', value)}
      />
    </Card>
  )
}

function SecurityCard() {
  const openScreen = useOpenScreen()
  const open = (screen: Href) => () => openScreen(screen)
  const [isTwoFactorOn, setTwoFactorOn] = useState<boolean | null>(null)
  // The user may come back from turning it on.
  useFocusEffect(
    useCallback(() => {
      let isHere = true
      api.twoFactorStatus().then(
        ({ enabled }) => isHere && setTwoFactorOn(Boolean(enabled)),
        () => {},
      )
      return () => {
        isHere = false
      }
    }, []),
  )
  const state: TextKey | null =
    isTwoFactorOn === null ? null : isTwoFactorOn ? 'sec.twoFactorOn' : 'sec.twoFactorOff'
  return (
    <Card title={t('sec.security')}>
      <Row
        title={t('sec.twoFactor')}
        desc={t('twofa.desc')}
        right={
          <View style={[styles.state, readingRow()]}>
            {state && <AppText style={[styles.stateText, isTwoFactorOn && styles.on]}>{t(state)}</AppText>}
            <ForwardMark />
          </View>
        }
        onPress={open('/two-factor')}
      />
      <Row last title={t('sec.devices')} right={<ForwardMark />} onPress={open('/devices')} />
    </Card>
  )
}

export function PrivacySettings() {
  const user = useChat((state) => state.user)
  // Another device may have changed them.
  useFocusEffect(useCallback(() => void refreshQuietly(), []))
  return (
    <SettingsPage title={t('sec.title')} desc={t('sec.desc')}>
      {user && (
        <>
          <ReachCard user={user} />
          <MessagesCard user={user} />
        </>
      )}
      <SecurityCard />
      <BlockedCard />
      <Note>{t('sec.blockedDesc')}</Note>
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  state: { alignItems: 'center', gap: 4 },
  stateText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textMuted },
  on: { color: colors.accent },
})
