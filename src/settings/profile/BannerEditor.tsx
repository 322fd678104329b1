import { useRef } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { patchAccount } from '@/accounts/accountRecord'
import { placeholderGradient } from '@/avatars/avatarRules'
import type { User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isMissingRoute } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { t } from '@/i18n/text'
import { sendCut } from '@/media/files/sendCut'
import { uploadBanner } from '@/media/files/uploads'
import { openMediaFrom } from '@/media/openMediaFrom'
import { openMediaViewer } from '@/media/viewer/MediaViewer'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { measureAnchor } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import { colors, washes } from '@/ui/theme'
import { BANNER_ASPECT, bannerActions, bannerPath } from './profileRules'
import { useProfileJob } from './useProfileJob'

export const BANNER_HEIGHT = 104
const MENU_WIDTH = 220

function removalFailed(error: unknown): string {
  if (isMissingRoute(error)) return t('profile.bannerRemoveOld')
  return apiErrorText(error, t('profile.bannerRemoveFailed'))
}

export function BannerEditor({ user }: { user: User }) {
  const strip = useRef<View>(null)
  const button = useRef<View>(null)
  const upload = useProfileJob('profile.bannerFailed')
  const removal = useProfileJob(removalFailed)
  const busy = upload.busy || removal.busy
  const uri = absoluteUrl(bannerPath(user.banner))

  const pick = () => {
    if (busy) return
    void upload.run(async (say) => {
      const uploaded = await sendCut(BANNER_ASPECT, 'banner', uploadBanner)
      if (!uploaded) return
      patchAccount(user.id, { banner: uploaded.url })
      say(t('profile.bannerChanged'), '✅')
    })
  }
  const remove = () => {
    if (busy) return
    void removal.run(async (say) => {
      await api.removeBanner()
      patchAccount(user.id, { banner: null })
      say(t('profile.bannerRemoved'))
    })
  }
  const openMenu = async () => {
    if (busy) return
    if (bannerActions(user.banner).length === 1) return pick()
    const anchor = await measureAnchor(button.current)
    if (!anchor) return
    openPopover({
      anchor,
      width: MENU_WIDTH,
      items: [
        { label: t('profile.changeBanner'), icon: menuIcon('image-plus'), onPress: pick },
        { label: t('profile.removeBanner'), icon: menuIcon('image-off'), danger: true, onPress: remove },
      ],
    })
  }
  const view = () => {
    if (uri) void openMediaFrom(strip.current, { uri, type: 'image' }, openMediaViewer, 0)
    else pick()
  }

  return (
    <View style={styles.place}>
      <PressScale
        ref={strip}
        scaleTo={1}
        pressedOpacity={0.9}
        accessibilityRole="button"
        accessibilityLabel={t(uri ? 'info.viewPicture' : 'profile.addBanner')}
        onPress={view}
        style={styles.strip}
      >
        {uri ? (
          <Picture uri={uri} />
        ) : (
          <View style={[StyleSheet.absoluteFill, styles.empty, gradientFill(placeholderGradient(user.id))]} />
        )}
      </PressScale>
      <PressScale
        ref={button}
        accessibilityRole="button"
        accessibilityLabel={t(uri ? 'profile.changeBanner' : 'profile.addBanner')}
        disabled={busy}
        onPress={() => void openMenu()}
        style={styles.button}
      >
        {busy ? (
          <ActivityIndicator size="small" color={colors.textHeading} />
        ) : (
          <Icon name="camera" size={17} color={colors.textHeading} />
        )}
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  place: { height: BANNER_HEIGHT },
  strip: { flex: 1, borderTopLeftRadius: 18, borderTopRightRadius: 18, overflow: 'hidden' },
  empty: { opacity: 0.55 },
  button: {
    position: 'absolute',
    top: 10,
    right: 10,
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: washes.onPicture,
  },
})
