import { StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { ProfileEffect } from '@/avatars/ProfileEffect'
import { UserTags } from '@/chat/UserTags'
import type { User } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import { VerifiedBadge } from '@/ui/VerifiedBadge'
import { statusLook } from '../home/statusChoices'
import { Dot } from '../kit/Dot'
import { bannerPath } from '../profile/profileRules'

const COVER = `linear-gradient(135deg, ${colors.indigo}, ${colors.unread})`

function Cover({ banner }: { banner: string | null }) {
  const picture = usePictureSource(bannerPath(banner))
  return <View style={[styles.cover, gradientFill(COVER)]}>{picture && <Picture {...picture} />}</View>
}

/** The user's own profile, as others see it. */
export function MeCard({ user, onEdit }: { user: User; onEdit: () => void }) {
  const { id, username, displayName, avatar, banner, isVerified, status, bio } = user
  const name = displayName || username
  const look = statusLook(status)
  return (
    <View style={styles.card}>
      <Cover banner={banner} />
      <View style={styles.face}>
        <View style={styles.ring}>
          <Avatar
            name={name}
            id={id}
            userId={id}
            uri={avatar}
            size={92}
            online={status !== 'offline'}
            status={status}
            dotBorder={colors.bgTertiary}
          />
        </View>
        <View style={styles.line}>
          <OneLine style={[styles.name, dirStyle(writtenDir(name))]}>{name}</OneLine>
          {isVerified && <VerifiedBadge size={18} />}
        </View>
        <OneLine style={[styles.handle, dirStyle('ltr')]}>{`@${username}`}</OneLine>
        <UserTags userId={id} />
        <View style={styles.status}>
          <Dot color={look.color} size={9} />
          <AppText style={styles.statusText}>{look.label}</AppText>
        </View>
        {bio ? <WrittenText style={styles.bio}>{bio}</WrittenText> : null}
        <PressScale accessibilityRole="button" scaleTo={0.97} onPress={onEdit} style={styles.edit}>
          <Icon name="edit" size={16} color={colors.accent} />
          <AppText style={styles.editText}>{t('me.edit')}</AppText>
        </PressScale>
      </View>
      <ProfileEffect userId={id} />
    </View>
  )
}

const styles = StyleSheet.create({
  card: { borderRadius: 18, overflow: 'hidden', backgroundColor: colors.bgTertiary },
  cover: { height: 128 },
  face: { alignItems: 'center', gap: 6, marginTop: -50, paddingHorizontal: 16, paddingBottom: 18 },
  ring: { padding: 5, borderRadius: 56, backgroundColor: colors.bgTertiary },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '100%' },
  name: { ...textStyles.display, flexShrink: 1, color: colors.textHeading },
  handle: { ...textStyles.body, color: colors.textMuted },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
  },
  statusText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  bio: {
    ...textStyles.body,
    // Else an address without an end would be wider than the card.
    alignSelf: 'stretch',
    color: colors.textSecondary,
    textAlign: 'center',
  },
  edit: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 6,
    paddingHorizontal: 18,
    paddingVertical: 10,
    borderRadius: 13,
    backgroundColor: colors.accentSoft,
  },
  editText: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.accent },
})
