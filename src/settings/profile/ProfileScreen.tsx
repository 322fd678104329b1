import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { patchAccount } from '@/accounts/accountRecord'
import type { User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { profileFields } from '@/core/session/userRecord'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { PressScale } from '@/ui/motion/PressScale'
import { useOpenScreen } from '@/ui/openGates'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { Card } from '../kit/Card'
import { SettingsPage } from '../kit/SettingsPage'
import { AboutCard } from './AboutCard'
import { AvatarEditor } from './AvatarEditor'
import { BannerEditor } from './BannerEditor'
import { PasswordCard } from './PasswordCard'
import { afterSave, profileDirty, profileEdited, type ProfileEdits, type ProfileTexts } from './profileRules'
import { useLeaveGuard } from './useLeaveGuard'
import { useProfileJob } from './useProfileJob'

const UNTOUCHED: ProfileEdits = { name: null, about: null }

const textsOf = ({ name, about }: ProfileEdits, user: User) => ({
  displayName: (name ?? user.displayName ?? '').trim(),
  bio: (about ?? user.bio ?? '').trim(),
})

function useProfileTexts(user: User) {
  const [edits, setEdits] = useState(UNTOUCHED)
  const [sent, setSent] = useState<ProfileTexts | null>(null)
  const { busy: saving, run } = useProfileJob('profile.saveError')

  const save = () => {
    const shown = textsOf(edits, user)
    if (!shown.displayName) return toast(t('profile.nameEmpty'))
    setSent(shown)
    void run(async (say) => {
      // Both go out together, and the one left alone here may have changed on another device.
      const texts = textsOf(edits, { ...user, ...profileFields(await api.me()) })
      // The user may have changed the account meanwhile.
      patchAccount(user.id, profileFields(await api.updateProfile(texts, user.id)))
      setEdits((held) => afterSave(held, texts))
      say(t('profile.saved'), '✅')
    })
  }
  return {
    edits,
    edit: (change: Partial<ProfileEdits>) => setEdits((held) => ({ ...held, ...change })),
    save,
    saving,
    canSave: profileEdited(edits, user),
    isDirty: profileDirty(edits, user, saving ? sent : null),
  }
}

function HandleRow({ username }: { username: string }) {
  const openScreen = useOpenScreen()
  return (
    <View style={styles.handleRow}>
      <OneLine style={[styles.handle, dirStyle('ltr')]}>{`@${username}`}</OneLine>
      <PressScale
        accessibilityRole="button"
        accessibilityLabel={t('uname.title')}
        hitSlop={8}
        onPress={() => openScreen('/username')}
        style={styles.change}
      >
        <AppText style={styles.changeText}>{t('uname.change')}</AppText>
      </PressScale>
    </View>
  )
}

function RemovalCard() {
  const openScreen = useOpenScreen()
  const open = (mode: 'disable' | 'delete') => () =>
    openScreen({ pathname: '/account-removal', params: { mode } })
  return (
    <Card title={t('removal.title')} padded>
      <View style={styles.removal}>
        <AppText style={styles.desc}>{t('removal.desc')}</AppText>
        <BusyButton
          look="danger"
          icon={<Icon name="user-x" size={18} color={colors.danger} />}
          label={t('removal.disable')}
          onPress={open('disable')}
        />
        <BusyButton
          look="danger"
          icon={<Icon name="trash" size={18} color={colors.danger} />}
          label={t('removal.delete')}
          onPress={open('delete')}
        />
      </View>
    </Card>
  )
}

function Profile({ user }: { user: User }) {
  const texts = useProfileTexts(user)
  const [isPasswordTyped, setPasswordTyped] = useState(false)
  const guard = useLeaveGuard(texts.isDirty || isPasswordTyped)
  return (
    <SettingsPage title={t('profile.title')}>
      <View style={styles.card}>
        <BannerEditor user={user} />
        <View style={styles.face}>
          <AvatarEditor user={user} />
          <HandleRow username={user.username} />
        </View>
      </View>
      <AboutCard
        user={user}
        edits={texts.edits}
        onEdit={texts.edit}
        canSave={texts.canSave}
        saving={texts.saving}
        onSave={texts.save}
      />
      <PasswordCard onTyped={setPasswordTyped} />
      <RemovalCard />
      <ConfirmDialog
        visible={guard.isAsking}
        danger
        title={t('profile.unsavedTitle')}
        message={t('profile.unsavedBody')}
        confirmLabel={t('profile.discard')}
        cancelLabel={t('profile.keepEditing')}
        onCancel={guard.stay}
        onConfirm={guard.leave}
      />
    </SettingsPage>
  )
}

export function ProfileScreen() {
  const user = useChat((state) => state.user)
  // Another account's texts are another form.
  return user && <Profile key={user.id} user={user} />
}

const styles = StyleSheet.create({
  card: { borderRadius: 18, backgroundColor: colors.bgTertiary },
  face: { alignItems: 'center', gap: 10, marginTop: -46, paddingBottom: 16, paddingHorizontal: 14 },
  handleRow: { flexDirection: 'row', alignItems: 'center', gap: 10, maxWidth: '100%' },
  handle: { ...textStyles.label, flexShrink: 1, color: colors.textSecondary },
  change: { paddingHorizontal: 10, paddingVertical: 4, borderRadius: 9, backgroundColor: colors.accentSoft },
  changeText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.accent },
  removal: { gap: 10 },
  desc: { ...textStyles.note, color: colors.textMuted },
})
