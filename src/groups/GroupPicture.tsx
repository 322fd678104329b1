import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { t } from '@/i18n/text'
import { ViewablePicture } from '@/media/viewer/ViewablePicture'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { colors } from '@/ui/theme'
import { PICTURE_SIZE } from './InfoHead'

interface GroupPictureProps {
  id: number
  name: string
  uri: string | null
  busy: boolean
  /** For members. */
  onPick?: () => void
}

export function GroupPicture({ id, name, uri, busy, onPick }: GroupPictureProps) {
  return (
    <View>
      <ViewablePicture
        uri={uri}
        size={PICTURE_SIZE}
        onEmpty={onPick}
        label={uri ? undefined : t('group.changePicture')}
      >
        <Avatar size="xl" name={name} id={id} uri={uri} />
      </ViewablePicture>
      {onPick && (
        <PressScale
          scaleTo={0.88}
          hitSlop={6}
          accessibilityRole="button"
          accessibilityLabel={t('group.changePicture')}
          aria-busy={busy}
          disabled={busy}
          onPress={onPick}
          style={styles.badge}
        >
          {busy ? (
            <ActivityIndicator size={14} color={colors.composerOnAccent} />
          ) : (
            <Icon name="camera" size={14} color={colors.composerOnAccent} />
          )}
        </PressScale>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: colors.bgPrimary,
    borderRadius: 14,
    backgroundColor: colors.accent,
  },
})
