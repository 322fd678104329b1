import { useEffect, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { isInCall, useCall } from '@/calls/callStore'
import { setPrefs, usePrefs } from '@/core/prefs'
import { DEFAULT_PREFS, VAD_MAX_DB, VAD_MIN_DB } from '@/core/prefsRules'
import { localDigits, t, type TextKey } from '@/i18n/text'
import { onSound } from '@/platform/sound/soundEvents'
import { rmsToDb } from '@/platform/voice/loudness'
import { Slider } from '@/ui/fields/Slider'
import { sliderRatio } from '@/ui/fields/sliderRules'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { LinkButton } from '../kit/LinkButton'

const FOLLOW = { duration: 80, easing: Easing.linear }
const NOTCH_DB = 5
/** Half the slider's thumb: both run over the same length. */
const EDGE = 11

export const dbText = (db: number): string => `${localDigits(db)} dB`

const shareOf = (db: number) => sliderRatio(db, VAD_MIN_DB, VAD_MAX_DB)

/** The microphone's level while it is open in a call, and whether it comes through. */
function useMicrophone(isLive: boolean, threshold: number) {
  const level = useSharedValue(0)
  const [isOpen, setOpen] = useState(false)
  useEffect(() => {
    if (!isLive) {
      level.set(withTiming(0, FOLLOW))
      return
    }
    const heard = onSound('onLevels', ({ self, selfOpen }) => {
      const db = self > 0 ? Math.round(rmsToDb(self)) : null
      level.set(withTiming(db === null ? 0 : shareOf(db), FOLLOW))
      setOpen(db !== null && (selfOpen ?? db >= threshold))
    })
    return () => heard.remove()
  }, [isLive, threshold, level])
  return { level, isOpen: isLive && isOpen }
}

function Meter({ threshold, isLive }: { threshold: number; isLive: boolean }) {
  const { level, isOpen } = useMicrophone(isLive, threshold)
  const fill = useAnimatedStyle(() => ({ transform: [{ scaleX: level.get() }] }))
  return (
    <View style={styles.meter} aria-hidden>
      <Animated.View
        style={[styles.level, { backgroundColor: isOpen ? colors.voiceOpen : colors.busy }, fill]}
      />
      <View style={[styles.marker, { left: `${shareOf(threshold) * 100}%` }]} />
    </View>
  )
}

function hintOf(inCall: boolean, isMuted: boolean): TextKey {
  if (!inCall) return 'settings.vadIdle'
  return isMuted ? 'settings.vadMuted' : 'settings.vadLive'
}

/** From which loudness on the microphone is heard. */
export function VadSensitivity() {
  const threshold = usePrefs((prefs) => prefs.vadThresholdDb)
  const inCall = useCall(isInCall)
  const isMuted = useCall((state) => state.muted)
  const set = (db: number) => setPrefs({ vadThresholdDb: db })
  return (
    <View style={styles.all}>
      <View style={[styles.head, readingRow()]}>
        <AppText style={styles.label}>{t('settings.vadSensitivity')}</AppText>
        <Text style={styles.value}>{dbText(threshold)}</Text>
      </View>
      <Meter threshold={threshold} isLive={inCall && !isMuted} />
      <Slider
        value={threshold}
        min={VAD_MIN_DB}
        max={VAD_MAX_DB}
        notchEvery={NOTCH_DB}
        format={dbText}
        showValue={false}
        accessibilityLabel={t('settings.vadSensitivity')}
        onChange={set}
      />
      <AppText style={styles.desc}>{t('settings.vadSensitivityDesc')}</AppText>
      <AppText style={styles.desc}>{t(hintOf(inCall, isMuted))}</AppText>
      {threshold !== DEFAULT_PREFS.vadThresholdDb && (
        <LinkButton label={t('settings.resetDefault')} onPress={() => set(DEFAULT_PREFS.vadThresholdDb)} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  all: { gap: 8 },
  head: { alignItems: 'center', gap: 12 },
  label: { ...textStyles.label, flex: 1, color: colors.textPrimary },
  value: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    color: colors.textSecondary,
    fontVariant: ['tabular-nums'],
  },
  meter: {
    height: 10,
    marginHorizontal: EDGE,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 5,
    overflow: 'hidden',
    backgroundColor: colors.bgPrimary,
  },
  level: { width: '100%', height: '100%', transformOrigin: 'left' },
  marker: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: 2,
    marginLeft: -1,
    backgroundColor: colors.textHeading,
  },
  desc: { ...textStyles.note, color: colors.textMuted },
})
