import type { ReactNode } from 'react'
import { StyleSheet, View, type ViewStyle } from 'react-native'
import { useAnimatedStyle } from 'react-native-reanimated'
import { useCall } from '@/calls/callStore'
import { watchStream } from '@/calls/video/callVideo'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { FadedView } from '@/ui/motion/FadedView'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles, washes } from '@/ui/theme'
import { Chips } from './Chips'
import { isSmallTile } from './gridRules'
import { radiusOf } from './layerMotion'
import type { LayerPartProps } from './layerProps'
import { stageFlipSide, wordsPlace } from './pipRules'
import { SpeakingRing } from './SpeakingRing'

/** A narrower tile has room for a ping, but for no other word beside the name. One's own is short. */
const PING_BELOW = { own: 190, other: 240 }

/** The marks and buttons over a person's picture. */
export function LayerControls(props: LayerPartProps) {
  const { kind } = props.slot
  if (kind === 'stage') return <StageControls {...props} />
  if (kind === 'tile') return <TileControls {...props} />
  return kind === 'pip' ? <PipMarks {...props} /> : null
}

function TileControls(props: LayerPartProps) {
  const { person, isMe, slot, focused, onFocus, video } = props
  const isSmall = isSmallTile(slot)
  const isNarrow = slot.w < PING_BELOW[isMe ? 'own' : 'other']
  return (
    <>
      {video.own && <FlipButton size={32} disabled={video.camBusy} style={styles.topRight} />}
      {focused && onFocus && (
        <RoundControl
          icon="grid"
          size={32}
          label={t('call.showGrid')}
          onPress={() => onFocus(null)}
          style={styles.topLeft}
        />
      )}
      <WatchButton {...props} bottom={34} isSmall={isSmall} />
      <Chips
        person={person}
        isMe={isMe}
        micOff={video.micOff}
        mutedForMe={video.mutedForMe}
        screen={Boolean(video.frame && video.size?.screen)}
        words={isSmall ? 'none' : isNarrow ? 'ping' : 'all'}
        style={isSmall ? styles.smallChips : styles.tileChips}
      />
      <SpeakingRing on={video.speaking} radius={radiusOf('tile')} />
    </>
  )
}

function StageControls(props: LayerPartProps) {
  const { person, isMe, insetTop, insetBottom, chrome, chromeShown, slot, corners, pipCorner, video } = props
  const fade = useAnimatedStyle(() => ({ opacity: chrome.get() }))
  return (
    <>
      {video.own && (
        <FadedView
          away={!chromeShown}
          style={[styles.stageFlip, { top: insetTop + 10, [stageFlipSide(pipCorner)]: 14 }, fade]}
        >
          <FlipButton size={38} disabled={video.camBusy} />
        </FadedView>
      )}
      <WatchButton {...props} bottom={insetBottom + 46} />
      <Chips
        person={person}
        isMe={isMe}
        micOff={video.micOff}
        mutedForMe={video.mutedForMe}
        screen={Boolean(video.frame && video.size?.screen)}
        style={[{ bottom: insetBottom + 10 }, wordsPlace(pipCorner, corners, slot.w), fade]}
      />
    </>
  )
}

function PipMarks({ video }: LayerPartProps) {
  return (
    <>
      {video.own && (
        <Mark size={26} style={styles.pipRight}>
          <Icon name="switch-camera" size={14} color={colors.textHeading} />
        </Mark>
      )}
      {(video.micOff || video.mutedForMe) && (
        <Mark size={20} style={styles.pipLeft}>
          <Icon name={video.micOff ? 'mic-off' : 'mute'} size={12} color={colors.textHeading} />
        </Mark>
      )}
      <SpeakingRing on={video.speaking} radius={radiusOf('pip')} />
    </>
  )
}

const circle = (size: number) => ({ width: size, height: size, borderRadius: size / 2 })

const Mark = ({ size, style, children }: { size: number; style: ViewStyle; children: ReactNode }) => (
  <View pointerEvents="none" style={[styles.round, circle(size), style]}>
    {children}
  </View>
)

interface RoundControlProps {
  icon: IconName
  size: number
  label: string
  disabled?: boolean
  onPress: () => void
  style?: ViewStyle
}

const RoundControl = ({ size, style, ...rest }: RoundControlProps) => (
  <IconButton
    {...rest}
    scaleTo={0.9}
    size={Math.round(size * 0.5)}
    color={colors.textHeading}
    style={[styles.round, circle(size), style]}
  />
)

const FlipButton = (props: Pick<RoundControlProps, 'size' | 'disabled' | 'style'>) => (
  <RoundControl
    icon="switch-camera"
    label={t('call.switchCam')}
    onPress={() => void useCall.getState().flipCamera()}
    {...props}
  />
)

interface WatchButtonProps extends LayerPartProps {
  bottom: number
  isSmall?: boolean
}

function WatchButton({ person, onFocus, video, bottom, isSmall = false }: WatchButtonProps) {
  const { userId, name } = person
  if (!video.offersScreen) return null
  const watch = () => {
    watchStream(userId)
    onFocus?.(userId)
  }
  return (
    <View style={[styles.watchPlace, { bottom }]} pointerEvents="box-none">
      <PressScale
        hitSlop={6}
        accessibilityRole="button"
        accessibilityLabel={t('call.watchStreamOf', { name: isolate(name) })}
        onPress={watch}
        style={styles.watch}
      >
        <Icon name="screen-share" size={15} color={colors.bgPrimary} />
        {!isSmall && (
          <AppText numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.watchText}>
            {t('call.watchStream')}
          </AppText>
        )}
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  round: { alignItems: 'center', justifyContent: 'center', backgroundColor: washes.onPicture },
  topRight: { position: 'absolute', top: 8, right: 8 },
  topLeft: { position: 'absolute', top: 8, left: 8 },
  pipRight: { position: 'absolute', top: 6, right: 6 },
  pipLeft: { position: 'absolute', top: 6, left: 6 },
  stageFlip: { position: 'absolute' },
  tileChips: { left: 8, right: 8, bottom: 8 },
  smallChips: { left: 4, right: 4, bottom: 4 },
  watchPlace: { position: 'absolute', left: 8, right: 8, alignItems: 'center' },
  watch: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 32,
    paddingHorizontal: 12,
    borderRadius: 16,
    backgroundColor: colors.accent,
  },
  watchText: { ...textStyles.note, fontFamily: fonts.bold, color: colors.bgPrimary },
})
