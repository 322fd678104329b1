import { memo, useRef } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useName } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { popIn, popOut, swapIn } from '@/ui/motion/chatAnim'
import { exiting, rowLayout } from '@/ui/motion/layoutMotion'
import { easing } from '@/ui/motion/motion'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'

const swapAway = exiting({ opacity: { from: 1, to: 0, run: { duration: 120, easing: easing.accel } } })

interface PickStripProps {
  people: readonly Person[]
  onToggle: (user: Person) => void
}

/** The picked friends, who go at a tap. Without any a heading keeps their place. */
export function PickStrip({ people, onToggle }: PickStripProps) {
  const strip = useRef<ScrollView>(null)
  const count = useRef(people.length)
  const showNewest = () => {
    if (people.length > count.current) strip.current?.scrollToEnd()
    count.current = people.length
  }
  return (
    <View style={styles.slot}>
      <MotionScope>
        {people.length === 0 ? (
          <Moving key="heading" entering={swapIn} exiting={swapAway} style={styles.place}>
            <AppText accessibilityRole="header" style={styles.heading}>
              {t('friends.title')}
            </AppText>
          </Moving>
        ) : (
          <Moving key="chips" entering={swapIn} exiting={swapAway} style={styles.place}>
            <ScrollView
              ref={strip}
              onContentSizeChange={showNewest}
              horizontal
              showsHorizontalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
              contentContainerStyle={styles.chips}
            >
              {people.map((user) => (
                <Moving key={user.id} entering={popIn} exiting={popOut} layout={rowLayout}>
                  <PickChip user={user} onToggle={onToggle} />
                </Moving>
              ))}
            </ScrollView>
          </Moving>
        )}
      </MotionScope>
    </View>
  )
}

interface PickChipProps {
  user: Person
  onToggle: (user: Person) => void
}

const PickChip = memo(function PickChip({ user, onToggle }: PickChipProps) {
  const { id, displayName, username, avatar } = user
  const name = useName(id, displayName || username)
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={`${t('common.remove')}: ${name}`}
      onPress={() => onToggle(user)}
      style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
    >
      <Avatar size={24} name={name} id={id} uri={avatar} />
      <OneLine maxFontSizeMultiplier={1.2} style={[styles.name, dirStyle(detectDirection(name))]}>
        {name}
      </OneLine>
      <Icon name="close" size={13} color={colors.textMuted} />
    </PressScale>
  )
})

const styles = StyleSheet.create({
  slot: { height: 42 },
  place: { ...StyleSheet.absoluteFill, justifyContent: 'flex-end' },
  heading: {
    ...textStyles.note,
    fontFamily: fonts.semibold,
    paddingHorizontal: 16,
    paddingBottom: 4,
    color: colors.textMuted,
  },
  chips: { alignItems: 'center', gap: 8, height: 42, paddingHorizontal: 14 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 32,
    paddingLeft: 4,
    paddingRight: 9,
    borderRadius: 16,
    backgroundColor: colors.bgTertiary,
  },
  pressed: { backgroundColor: colors.dangerSoft },
  name: { ...textStyles.note, fontFamily: fonts.medium, maxWidth: 110, color: colors.textPrimary },
})
