import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { localDigits } from '@/i18n/text'
import { SelectCheck } from '@/ui/fields/SelectCheck'
import { Icon } from '@/ui/Icon'
import { popIn, popOut } from '@/ui/motion/chatAnim'
import { CrossFade } from '@/ui/motion/CrossFade'
import { Moving } from '@/ui/motion/Moving'
import { PopBadge } from '@/ui/motion/PopBadge'
import { PressScale } from '@/ui/motion/PressScale'
import { Reveal } from '@/ui/motion/Reveal'
import { Turn } from '@/ui/motion/Turn'
import { useSelector } from '@/ui/motion/useSelector'
import { useShake } from '@/ui/motion/useShake'
import { Highlight } from '@/ui/text/Highlight'
import { colors, fonts, textStyles } from '@/ui/theme'
import { DevButton, say, Section } from './DevParts'

const tabs = () => [
  { id: 'all', label: say('همه', 'All') },
  { id: 'unread', label: say('خوانده\u200cنشده', 'Unread') },
  { id: 'groups', label: say('گروه\u200cها', 'Groups') },
]

function Tabs() {
  const [current, setCurrent] = useState('all')
  const selector = useSelector(current)
  return (
    <View style={styles.tabs}>
      <Animated.View key={selector.key} testID="tab-indicator" style={[styles.indicator, selector.style]} />
      {tabs().map(({ id, label }) => (
        <PressScale
          key={id}
          testID={`tab-${id}`}
          onLayout={selector.onLayoutFor(id)}
          onPress={() => setCurrent(id)}
          style={styles.tab}
        >
          <Text style={[styles.tabText, id === current && { color: colors.textHeading }]}>{label}</Text>
        </PressScale>
      ))}
    </View>
  )
}

export function MotionSection() {
  const [on, setOn] = useState(false)
  const [count, setCount] = useState(0)
  const [bar, setBar] = useState(true)
  const { style: shakeStyle, shake } = useShake()

  return (
    <Section title={say('حرکت\u200cهای کوچک', 'Small motions')}>
      <Tabs />
      <DevButton testID="motion-toggle" label={say('روشن و خاموش', 'Toggle')} onPress={() => setOn(!on)} />
      <DevButton
        testID="motion-count"
        label={say('یکی بیشتر', 'One more')}
        onPress={() => setCount((count + 1) % 4)}
      />
      <DevButton testID="motion-bar" label={say('نوار', 'Bar')} onPress={() => setBar(!bar)} />
      <DevButton testID="motion-shake" label={say('لرزش', 'Shake')} onPress={shake} />
      <View style={styles.samples}>
        <SelectCheck on={on} />
        <Turn turned={on}>
          <Icon name="chevron-down" color={colors.textSecondary} />
        </Turn>
        <CrossFade
          showSecond={on}
          size={24}
          first={<Icon name="mic" color={colors.textSecondary} />}
          second={<Icon name="mic-off" color={colors.danger} />}
        />
        <PopBadge visible={count > 0} value={count} style={styles.badge}>
          <Text style={styles.badgeText}>{localDigits(count)}</Text>
        </PopBadge>
        {on && (
          <Moving entering={popIn} exiting={popOut} style={styles.badge}>
            <Icon name="heart" size={14} color={colors.unreadText} filled />
          </Moving>
        )}
        <Animated.View style={shakeStyle}>
          <Text style={styles.error}>{say('رمز نادرست است', 'Wrong password')}</Text>
        </Animated.View>
        <Highlight on={on} color={colors.bgActive} radius={14} />
      </View>
      <View style={styles.wide}>
        <Reveal visible={bar}>
          <View testID="reveal-bar" style={styles.bar}>
            <Icon name="music" size={20} color={colors.accent} />
            <Text style={styles.tabText}>{say('در حال پخش', 'Now playing')}</Text>
          </View>
        </Reveal>
        <Text style={styles.below}>
          {say('آنچه زیر نوار است بالا می\u200cآید.', 'What lies below moves up.')}
        </Text>
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  tabs: {
    width: '100%',
    flexDirection: 'row',
    padding: 4,
    borderRadius: 14,
    backgroundColor: colors.bgSecondary,
  },
  indicator: {
    position: 'absolute',
    left: 0,
    top: 4,
    bottom: 4,
    borderRadius: 10,
    backgroundColor: colors.chSelected,
  },
  tab: { paddingVertical: 9, paddingHorizontal: 16 },
  tabText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  samples: {
    width: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    height: 56,
    gap: 16,
    paddingHorizontal: 14,
  },
  badge: {
    minWidth: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: colors.unread,
  },
  badgeText: { ...textStyles.hint, fontFamily: fonts.semibold, color: colors.unreadText },
  error: { ...textStyles.note, fontFamily: fonts.medium, color: colors.danger },
  wide: { width: '100%' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 10, height: 52, paddingHorizontal: 14 },
  below: { ...textStyles.note, padding: 14, color: colors.textMuted },
})
