import { ScrollView, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Avatar } from '@/avatars/Avatar'
import { ProfileEffect } from '@/avatars/ProfileEffect'
import { UserTags } from '@/chat/UserTags'
import { useNameWithOwn } from '@/core/displayNames'
import { isUploaded } from '@/core/isUploaded'
import type { ChatInfo } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { dirStyle, isolateLtr, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ViewablePicture } from '@/media/viewer/ViewablePicture'
import { useChat } from '@/messaging/chats/chatStore'
import { NameWithOwn } from '@/messaging/people/SavedName'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { PageHeader } from '@/ui/PageHeader'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, textStyles } from '@/ui/theme'
import { useRemembered } from '@/ui/useRemembered'
import { infoColors } from './infoColors'
import { InfoHead, nameStyle, PICTURE_SIZE } from './InfoHead'
import { useInfoDoors } from './useInfoDoors'

const COVER_HEIGHT = 96
/** Around the picture, where there is no cover. */
const GLOW = `linear-gradient(${colors.bgPrimary}, ${colors.wallGlow}, ${colors.bgPrimary})`

interface PersonInfoProps {
  id: number
  info: ChatInfo
  /** The chat is not below this screen. */
  opensChat: boolean
}

/** The profile of whom a private chat is with. */
export function PersonInfo({ id, info, opensChat }: PersonInfoProps) {
  const insets = useSafeAreaInsets()
  const myId = useChat((state) => state.user?.id)
  // Nobody is there once the account is deleted.
  const other = info.members.find((member) => member.id !== myId)
  const { name, own } = useNameWithOwn(other?.id, other?.displayName || other?.username || '')
  const { openChat, call } = useInfoDoors(id, info.type, name, opensChat)
  const cover = absoluteUrl(useRemembered(coverOf, other?.id).answer)
  const presence = t(other?.isOnline ? 'status.online' : 'chat.offline')
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('info.profile')} />
      <ScrollView contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}>
        <View style={[styles.glow, gradientFill(GLOW)]} />
        {cover && (
          <Moving entering={swapIn} style={styles.cover}>
            <Picture uri={cover} />
            <View style={styles.veil} />
          </Moving>
        )}
        <ProfileEffect userId={other?.id} />
        <View style={styles.head}>
          <InfoHead
            picture={
              <ViewablePicture uri={other?.avatar} size={PICTURE_SIZE}>
                <Avatar
                  size="xl"
                  name={name}
                  id={other?.id}
                  userId={other?.id}
                  uri={other?.avatar}
                  online={other?.isOnline}
                  status={other?.status}
                  dotBorder={colors.bgPrimary}
                />
              </ViewablePicture>
            }
            name={
              <>
                <NameWithOwn
                  name={name}
                  own={own}
                  style={[nameStyle, dirStyle(writtenDir(name))]}
                  ownStyle={styles.own}
                />
                <UserTags userId={other?.id} />
              </>
            }
            line={other ? `${isolateLtr(`@${other.username}`)} · ${presence}` : ''}
            onMessage={openChat}
            onCall={call}
          >
            {other?.bio ? (
              <Moving entering={swapIn} style={styles.about}>
                <WrittenText selectable style={styles.bio}>
                  {other.bio}
                </WrittenText>
              </Moving>
            ) : null}
          </InfoHead>
        </View>
      </ScrollView>
    </View>
  )
}

/** The picture behind somebody's profile; '' for none. */
const coverOf = remembered(async (userId?: number) => {
  const { banner } = userId ? await api.userProfile(userId) : {}
  return isUploaded(banner) ? banner : ''
})

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  glow: { position: 'absolute', left: 0, right: 0, top: 0, height: 2 * COVER_HEIGHT },
  cover: { position: 'absolute', left: 0, right: 0, top: 0, height: COVER_HEIGHT },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: infoColors.veil },
  // The picture stands on the edge of the cover, which may come late.
  head: { paddingTop: COVER_HEIGHT - PICTURE_SIZE / 2 },
  own: { fontSize: textStyles.body.fontSize },
  about: { width: '100%', maxWidth: 440, marginTop: 16, paddingHorizontal: 24 },
  bio: { ...textStyles.body, color: colors.textPrimary, textAlign: 'center' },
})
