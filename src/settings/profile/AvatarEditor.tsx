import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { patchAccount } from '@/accounts/accountRecord'
import { Avatar } from '@/avatars/Avatar'
import type { User } from '@/core/protocol'
import { t } from '@/i18n/text'
import { sendCut } from '@/media/files/sendCut'
import { uploadAvatar } from '@/media/files/uploads'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { colors } from '@/ui/theme'
import { useProfileJob } from './useProfileJob'

export function AvatarEditor({ user }: { user: User }) {
  const { busy, run } = useProfileJob('profile.avatarFailed')
  const pick = () =>
    run(async (say) => {
      const avatar = await sendCut([1, 1], 'avatar', uploadAvatar)
      if (avatar === null) return
      patchAccount(user.id, { avatar })
      say(t('profile.avatarChanged'), '✅')
    })
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={t('profile.changeAvatar')}
      disabled={busy}
      onPress={() => void pick()}
      style={styles.ring}
    >
      <Avatar name={user.displayName || user.username} id={user.id} uri={user.avatar} size="xl" />
      <View style={styles.badge}>
        {busy ? (
          <ActivityIndicator size="small" color={colors.composerOnAccent} />
        ) : (
          <Icon name="camera" size={14} color={colors.composerOnAccent} />
        )}
      </View>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  ring: { padding: 4, borderRadius: 60, backgroundColor: colors.bgTertiary },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 28,
    height: 28,
    borderRadius: 14,
    borderWidth: 3,
    borderColor: colors.bgTertiary,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accent,
  },
})
