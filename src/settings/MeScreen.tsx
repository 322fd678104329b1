import type { Href } from 'expo-router'
import { StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { Nameplate, useHasNameplate } from '@/avatars/Nameplate'
import type { User } from '@/core/protocol'
import { writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { shopIsNew } from '@/messaging/people/shopItemRules'
import { useShop } from '@/messaging/people/shopItems'
import { IconButton } from '@/ui/IconButton'
import { useOpenScreen } from '@/ui/openGates'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { WARDROBE_PATH } from '@/web-pages/shopRules'
import { SettingsGroup } from './kit/SettingsGroup'
import { SettingsPage } from './kit/SettingsPage'
import { MeCard } from './me/MeCard'
import { MeRow } from './me/MeRow'

/** How the user stands in a server's list of members. */
function PlatePreview({ user }: { user: User }) {
  const name = user.displayName || user.username
  if (!useHasNameplate(user.id)) return null
  return (
    <View style={styles.preview}>
      <AppText style={styles.caption}>{t('me.plateTitle')}</AppText>
      <View style={styles.plate}>
        <Nameplate userId={user.id} />
        <Avatar name={name} id={user.id} userId={user.id} uri={user.avatar} size="sm" />
        <OneLine style={[styles.plateName, textAt('left', writtenDir(name))]}>{name}</OneLine>
      </View>
    </View>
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
  const openScreen = useOpenScreen()
  const user = useChat((state) => state.user)
  const hasShop = useShop((state) => state.visible)
  if (!user) return null
  const open = (screen: Href) => () => openScreen(screen)
  const openShop = (path: string) => open({ pathname: '/shop', params: { path } })
  const openSettings = open('/settings')
  const gear = (
    <IconButton
      icon="settings"
      label={t('me.settings')}
      size={22}
      color={colors.textSecondary}
      onPress={openSettings}
      style={styles.gear}
    />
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
  gear: { width: 40, height: 40 },
  preview: { gap: 8 },
  caption: {
    ...textStyles.note,
    fontFamily: fonts.semibold,
    paddingHorizontal: 4,
    color: colors.textSecondary,
  },
  plate: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: 54,
    paddingHorizontal: 12,
    borderRadius: 14,
    overflow: 'hidden',
  },
  plateName: { ...textStyles.label, flex: 1, color: colors.textPrimary },
  newTag: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 6,
    backgroundColor: colors.unread,
    transform: [{ rotate: '-6deg' }],
  },
  newText: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.unreadText },
})
