import { useLayoutEffect, useState } from 'react'
import { StyleSheet, type StyleProp, Text, type TextStyle, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { localDigits } from '@/i18n/text'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { rollDirection } from './chatMotionRules'

const IN = { duration: 180, easing: easing.outQuint }
const OUT = { duration: duration.fast, easing: easing.outQuint }

function makeRoll(travel: number) {
  return {
    in: entering({ opacity: { from: 0, to: 1, run: IN }, y: { from: travel, to: 0, run: IN } }),
    out: exiting({ opacity: { from: 1, to: 0, run: OUT }, y: { from: 0, to: -travel, run: OUT } }),
  }
}

/** By how far a character travels; downwards when below 0. */
const rolls = new Map<number, ReturnType<typeof makeRoll>>()

function rollOf(travel: number) {
  const held = rolls.get(travel) ?? makeRoll(travel)
  rolls.set(travel, held)
  return held
}

interface RollingNumberProps {
  value: number
  style?: StyleProp<TextStyle>
  lineHeight?: number
  /** Does not grow with the system's text size. */
  fixed?: boolean
  format?: (value: number) => string
}

/** A number whose changed digits roll up when it grows and down when it shrinks. */
export function RollingNumber({
  value,
  style,
  lineHeight = 18,
  fixed = false,
  format = localDigits,
}: RollingNumberProps) {
  const [shown, setShown] = useState({ value, direction: 1, moved: false })
  const direction = rollDirection(shown.value, value) || shown.direction
  // One step behind: a digit must know its way before it goes.
  useLayoutEffect(() => {
    if (value !== shown.value) setShown({ value, direction, moved: true })
  }, [value, direction, shown])
  const roll = rollOf(direction * Math.round(lineHeight * 0.6))
  const characters = format(shown.value).split('')
  return (
    <View style={[styles.row, dirStyle('ltr')]}>
      {characters.map((character, at) => (
        // Counted from the right, so that a digit keeps its place when the number gets longer.
        <Moving
          key={`${characters.length - at}:${character}`}
          entering={shown.moved ? roll.in : undefined}
          exiting={roll.out}
        >
          <Text allowFontScaling={!fixed} maxFontSizeMultiplier={1.2} style={[style, { lineHeight }]}>
            {character}
          </Text>
        </Moving>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
})
