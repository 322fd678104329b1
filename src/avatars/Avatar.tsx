import { memo, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { writtenDir } from '@/i18n/direction'
import { getInitials } from '@/i18n/format'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { easing } from '@/ui/motion/motion'
import { colors, fonts, savedColors, whiteA } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import { AvatarDeco } from './AvatarDeco'
import { avatarMeasures, type AvatarSize, placeholderGradient, savedGradient } from './avatarRules'

const OUTLINE = whiteA(0.06)
const FADE_IN = { duration: 180, easing: easing.outQuint }
const DOT_OUT = 2

/** Pictures that were on screen once show at once, with nothing under them, for as long as the app runs. */
const loadedPictures = new Set<string>()

interface AvatarProps {
  name: string | null | undefined
  /** Picks the placeholder's colours; of a user or a group. */
  id?: number | null
  uri?: string | null
  size?: AvatarSize
  /** Left out, there is no presence dot. */
  online?: boolean
  status?: string | null
  /** The colour that the avatar stands on. */
  dotBorder?: string
  oneLetter?: boolean
  textSize?: number
  /** Whose worn decoration to draw; none for groups and bots. */
  userId?: number | null
}

export const Avatar = memo(function Avatar({
  name,
  id,
  uri,
  size = 'md',
  online,
  status,
  dotBorder = colors.bgSecondary,
  oneLetter = false,
  textSize,
  userId,
}: AvatarProps) {
  const picture = usePictureSource(uri)
  const { diameter, text, dot } = avatarMeasures(size)
  const placeholder = (
    <Placeholder name={name} id={id} diameter={diameter} textSize={textSize ?? text} oneLetter={oneLetter} />
  )

  return (
    <View style={{ width: diameter, height: diameter }}>
      {picture ? (
        <AvatarImage key={picture.uri} {...picture} radius={diameter / 2} placeholder={placeholder} />
      ) : (
        placeholder
      )}
      {userId != null && <AvatarDeco userId={userId} size={diameter} />}
      {online !== undefined && (
        <View
          style={[
            styles.dot,
            { width: dot, height: dot, borderRadius: dot / 2, borderColor: dotBorder },
            { backgroundColor: dotColor(online, status) },
          ]}
        />
      )}
    </View>
  )
})

function dotColor(online: boolean, status: string | null | undefined): string {
  if (!online) return colors.textMuted
  return status === 'busy' ? colors.busy : colors.success
}

/** Two Persian initials side by side would join into a word. */
const keptApart = (initials: string) =>
  writtenDir(initials) === 'rtl' ? [...initials].join('\u200c') : initials

interface PlaceholderProps {
  name: string | null | undefined
  id: number | null | undefined
  diameter: number
  textSize: number
  oneLetter: boolean
}

function Placeholder({ name, id, diameter, textSize, oneLetter }: PlaceholderProps) {
  const initials = getInitials(name)
  const letters = oneLetter ? ([...initials][0] ?? '?').toUpperCase() : keptApart(initials)
  const fontFamily = oneLetter ? fonts.bold : fonts.semibold
  return (
    // The name that the letters stand for is written beside them.
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.disc, { borderRadius: diameter / 2 }, gradientFill(placeholderGradient(id))]}
    >
      <Text
        numberOfLines={1}
        allowFontScaling={false}
        style={[styles.letters, { fontFamily, fontSize: textSize }]}
      >
        {letters}
      </Text>
    </View>
  )
}

interface AvatarImageProps {
  uri: string
  radius: number
  placeholder: React.ReactNode
  onError: () => void
}

function AvatarImage({ uri, radius, placeholder, onError }: AvatarImageProps) {
  const [known] = useState(() => loadedPictures.has(uri))
  return known ? (
    <View style={[styles.picture, { borderRadius: radius }]}>
      <Picture uri={uri} radius={radius} onError={onError} />
    </View>
  ) : (
    <FirstImage uri={uri} radius={radius} placeholder={placeholder} onError={onError} />
  )
}

function FirstImage({ uri, radius, placeholder, onError }: AvatarImageProps) {
  const [covered, setCovered] = useState(false)
  const opacity = useSharedValue(0)
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }))

  const onLoad = () => {
    loadedPictures.add(uri)
    opacity.set(
      withTiming(1, FADE_IN, (finished) => {
        if (finished) scheduleOnRN(setCovered, true)
      }),
    )
  }

  return (
    <>
      {!covered && placeholder}
      <Animated.View style={[styles.picture, { borderRadius: radius }, fade]}>
        <Picture uri={uri} radius={radius} onLoad={onLoad} onError={onError} />
      </Animated.View>
    </>
  )
}

export function SavedAvatar({ size = 'md' }: { size?: AvatarSize }) {
  const { diameter } = avatarMeasures(size)
  return (
    <View style={{ width: diameter, height: diameter }}>
      <View style={[styles.disc, { borderRadius: diameter / 2 }, gradientFill(savedGradient)]}>
        <Icon
          name="bookmark"
          size={Math.round(diameter * 0.43)}
          color={savedColors.icon}
          strokeWidth={1.5}
          filled
        />
      </View>
    </View>
  )
}

const outline = { outlineWidth: 1, outlineOffset: -1, outlineStyle: 'solid', outlineColor: OUTLINE } as const

const styles = StyleSheet.create({
  disc: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', ...outline },
  picture: { ...StyleSheet.absoluteFill, ...outline },
  letters: { color: colors.textHeading, opacity: 0.88 },
  dot: { position: 'absolute', left: -DOT_OUT, bottom: -DOT_OUT, borderWidth: 2 },
})
