import { type ReactNode, useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { type Href, useRouter } from 'expo-router'
import { Avatar } from '@/avatars/Avatar'
import { Nameplate, useHasNameplate } from '@/avatars/Nameplate'
import { ProfileEffect } from '@/avatars/ProfileEffect'
import { useOpenGate } from '@/chat/openGates'
import { UserTags } from '@/chat/UserTags'
import type { User } from '@/core/protocol'
import { absoluteUrl } from '@/core/serverAddress'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { shopIsNew } from '@/messaging/people/shopItemRules'
import { useShop } from '@/messaging/people/shopItems'
import { gradientFill } from '@/platform/gradient'
import { Picture } from '@/platform/Picture'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/PressScale'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { VerifiedBadge } from '@/ui/VerifiedBadge'
import { WARDROBE_PATH } from '@/web-pages/shopRules'
import { statusLook } from './home/statusChoices'
import { Dot } from './kit/Dot'
import { ForwardMark } from './kit/ForwardMark'
import { SettingsGroup } from './kit/SettingsGroup'
import { SettingsPage } from './kit/SettingsPage'
import { bannerPath } from './profile/profileRules'

const COVER = `linear-gradient(135deg, ${colors.indigo}, ${colors.unread})`

function Cover({ banner }: { banner: string | null }) {
  const [failed, setFailed] = useState<string | null>(null)
  const uri = absoluteUrl(bannerPath(banner))
  return (
    <View style={[styles.cover, gradientFill(COVER)]}>
      {uri && uri !== failed && <Picture uri={uri} onError={() => setFailed(uri)} />}
    </View>
  )
}

function MeCard({ user, onEdit }: { user: User; onEdit: () => void }) {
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
          <Text numberOfLines={1} style={[styles.name, dirStyle(writtenDir(name))]}>
            {name}
          </Text>
          {isVerified && <VerifiedBadge size={18} />}
        </View>
        <Text numberOfLines={1} style={[styles.handle, dirStyle('ltr')]}>
          @{username}
        </Text>
        <UserTags userId={id} />
        <View style={styles.status}>
          <Dot color={look.color} size={9} />
          <Text style={[styles.statusText, dirStyle(langDir())]}>{look.label}</Text>
        </View>
        {Boolean(bio) && <Text style={[styles.bio, dirStyle(writtenDir(bio))]}>{bio}</Text>}
        <PressScale accessibilityRole="button" scaleTo={0.97} onPress={onEdit} style={styles.edit}>
          <Icon name="edit" size={16} color={colors.accent} />
          <Text style={[styles.editText, dirStyle(langDir())]}>{t('me.edit')}</Text>
        </PressScale>
      </View>
      <ProfileEffect userId={id} />
    </View>
  )
}

/** How the user stands in a server's list of members. */
function PlatePreview({ user }: { user: User }) {
  const name = user.displayName || user.username
  if (!useHasNameplate(user.id)) return null
  return (
    <View style={styles.preview}>
      <Text style={[styles.caption, textAt('left', langDir())]}>{t('me.plateTitle')}</Text>
      <View style={styles.plate}>
        <Nameplate userId={user.id} />
        <Avatar name={name} id={user.id} userId={user.id} uri={user.avatar} size="sm" />
        <Text numberOfLines={1} style={[styles.plateName, textAt('left', writtenDir(name))]}>
          {name}
        </Text>
      </View>
    </View>
  )
}

interface MeRowProps {
  icon: IconName
  tint: string
  title: string
  desc?: string
  right?: ReactNode
  onPress: () => void
}

function MeRow({ icon, tint, title, desc, right, onPress }: MeRowProps) {
  return (
    <Pressable
      accessibilityRole="button"
      android_ripple={ROW_RIPPLE}
      onPress={onPress}
      style={({ pressed }) => [styles.row, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
    >
      <View style={[styles.tile, { backgroundColor: tint }]}>
        <Icon name={icon} size={19} color={colors.textHeading} />
      </View>
      <View style={styles.rowTexts}>
        <Text numberOfLines={1} style={[styles.rowTitle, textAt('left', langDir())]}>
          {title}
        </Text>
        {desc !== undefined && (
          <Text numberOfLines={1} style={[styles.rowDesc, textAt('left', langDir())]}>
            {desc}
          </Text>
        )}
      </View>
      {right}
      <ForwardMark />
    </Pressable>
  )
}

const NewTag = () => (
  <View style={styles.newTag}>
    <Text allowFontScaling={false} style={styles.newText}>
      NEW
    </Text>
  </View>
)

export function MeScreen() {
  const router = useRouter()
  const mayOpen = useOpenGate()
  const user = useChat((state) => state.user)
  const hasShop = useShop((state) => state.visible)
  if (!user) return null
  const open = (screen: Href) => () => mayOpen() && router.push(screen)
  const openShop = (path: string) => open({ pathname: '/shop', params: { path } })
  const openSettings = open('/settings')
  const gear = (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={t('me.settings')}
      scaleTo={0.9}
      hitSlop={8}
      onPress={openSettings}
      style={styles.gear}
    >
      <Icon name="settings" size={22} color={colors.textSecondary} />
    </PressScale>
  )
  return (
    <SettingsPage title={t('me.title')} right={gear}>
      <MeCard user={user} onEdit={open('/profile')} />
      <PlatePreview user={user} />
      {hasShop && (
        <SettingsGroup>
          <MeRow
            icon="shirt"
            tint={colors.indigo}
            title={t('me.wardrobe')}
            desc={t('me.wardrobeDesc')}
            onPress={openShop(WARDROBE_PATH)}
          />
          <MeRow
            icon="shop"
            tint={colors.accentDeep}
            title={t('me.shop')}
            desc={t('me.shopDesc')}
            right={shopIsNew() && <NewTag />}
            onPress={openShop('/shop')}
          />
        </SettingsGroup>
      )}
      <SettingsGroup>
        <MeRow icon="settings" tint={colors.border} title={t('me.settings')} onPress={openSettings} />
      </SettingsGroup>
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  gear: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  card: { borderRadius: 18, overflow: 'hidden', backgroundColor: colors.bgTertiary },
  cover: { height: 128 },
  face: { alignItems: 'center', gap: 6, marginTop: -50, paddingHorizontal: 16, paddingBottom: 18 },
  ring: { padding: 5, borderRadius: 56, backgroundColor: colors.bgTertiary },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '100%' },
  name: { flexShrink: 1, color: colors.textHeading, fontFamily: fonts.bold, fontSize: 21 },
  handle: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 14 },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
  },
  statusText: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 12.5 },
  bio: {
    color: colors.textSecondary,
    fontFamily: fonts.regular,
    fontSize: 14,
    lineHeight: 22,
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
  editText: { color: colors.accent, fontFamily: fonts.semibold, fontSize: 14 },
  preview: { gap: 8 },
  caption: { paddingHorizontal: 4, color: colors.textSecondary, fontFamily: fonts.semibold, fontSize: 13 },
  plate: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: 54,
    paddingHorizontal: 12,
    borderRadius: 14,
    overflow: 'hidden',
  },
  plateName: { flex: 1, color: colors.textPrimary, fontFamily: fonts.medium, fontSize: 15 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 62, paddingHorizontal: 14 },
  tile: { width: 38, height: 38, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  rowTexts: { flex: 1, minWidth: 0, gap: 2 },
  rowTitle: { color: colors.textPrimary, fontFamily: fonts.medium, fontSize: 15 },
  rowDesc: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 12.5 },
  newTag: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 6,
    backgroundColor: colors.unread,
    transform: [{ rotate: '-6deg' }],
  },
  newText: { color: colors.unreadText, fontFamily: fonts.extrabold, fontSize: 10 },
})
