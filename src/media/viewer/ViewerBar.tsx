import type { ReactNode } from 'react'
import { ActivityIndicator, StyleSheet, View, type ViewStyle } from 'react-native'
import type { AnimatedStyle } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { saveToPhone, useSaveProgress } from '@/media/files/saving'
import type { MediaItem } from '@/media/openMediaFrom'
import { safeFileName } from '@/platform/media/safeFileName'
import { Icon } from '@/ui/Icon'
import { FadedView } from '@/ui/motion/FadedView'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles, washes } from '@/ui/theme'

const BUTTON = 40

interface ViewerBarProps {
  item: MediaItem
  away: boolean
  style: AnimatedStyle<ViewStyle>
  onClose: () => void
}

export function ViewerBar({ item, away, style, onClose }: ViewerBarProps) {
  const { top } = useSafeAreaInsets()
  return (
    <FadedView away={away} style={[styles.bar, { top: top + 8 }, style]}>
      <BarButton label={t('common.close')} onPress={onClose}>
        <Icon name="close" size={22} color={colors.textHeading} />
      </BarButton>
      <OneLine style={styles.name}>
        {item.fileName ? isolate(safeFileName(item.fileName, item.type)) : ''}
      </OneLine>
      {item.local ? <View style={styles.button} /> : <SaveButton item={item} />}
    </FadedView>
  )
}

function SaveButton({ item: { uri, fileName, type } }: Pick<ViewerBarProps, 'item'>) {
  const isSaving = useSaveProgress(uri) !== undefined
  return (
    <BarButton label={t('save.toGallery')} onPress={() => void saveToPhone({ fileUrl: uri, fileName, type })}>
      {isSaving ? (
        <ActivityIndicator size="small" color={colors.textHeading} />
      ) : (
        <Icon name="download" size={20} color={colors.textHeading} />
      )}
    </BarButton>
  )
}

function BarButton({
  label,
  onPress,
  children,
}: {
  label: string
  onPress: () => void
  children: ReactNode
}) {
  return (
    <PressScale
      scaleTo={0.9}
      hitSlop={8}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={label}
      style={styles.button}
    >
      {children}
    </PressScale>
  )
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 8,
    right: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 4,
    borderRadius: 24,
    backgroundColor: washes.onPicture,
  },
  button: { width: BUTTON, height: BUTTON, alignItems: 'center', justifyContent: 'center' },
  name: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    flex: 1,
    color: colors.textPrimary,
    textAlign: 'center',
  },
})
