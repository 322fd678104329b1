import { useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useCall } from '@/calls/callStore'
import { useName } from '@/core/displayNames'
import { isolate, langDir } from '@/i18n/direction'
import { t, tDynamic } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { type PokeCard, pokeFailureKey, pokeTargetOf } from '@/messaging/people/pokeRules'
import { sendPoke, usePokes } from '@/messaging/people/pokes'
import { Icon } from '@/ui/Icon'
import { KeepsTouch } from '@/ui/layers/LayerTouches'
import { entering, exiting, rowLayout } from '@/ui/motion/layoutMotion'
import type { TimedRun } from '@/ui/motion/layoutMotionTypes'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { PressScale } from '@/ui/motion/PressScale'
import { ROW_RIPPLE } from '@/ui/rowFeedback'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, shadows, textStyles } from '@/ui/theme'
import { sessionToast } from '@/ui/toast/sessionToast'

const IN = { duration: duration.short, easing: easing.outQuint } satisfies TimedRun
const OUT = { duration: 160, easing: easing.accel } satisfies TimedRun
const cardIn = entering({ opacity: { from: 0, to: 1, run: IN }, y: { from: 18, to: 0, run: IN } })
const cardOut = exiting({ opacity: { from: 1, to: 0, run: OUT }, y: { from: 0, to: -18, run: OUT } })

export function PokeCardView({ card }: { card: PokeCard }) {
  const { key, fromId, avatar, text, count } = card
  const name = useName(fromId, card.name) || t('poke.someone')
  const shown = isolate(name)
  const said = text || t('poke.noText')
  const dismiss = () => usePokes.getState().dismiss(key)
  return (
    <Moving entering={cardIn} exiting={cardOut} layout={rowLayout} role="alert" style={styles.card}>
      <KeepsTouch style={styles.content}>
        <View style={styles.top}>
          <View>
            <Avatar name={name} id={fromId} uri={avatar} size={40} />
            <View style={styles.badge}>
              <Icon name="pointer" size={11} color={colors.bgPrimary} />
            </View>
          </View>
          <View style={styles.words}>
            <View style={styles.titleRow}>
              <OneLine style={[styles.title, textAt('left', langDir())]}>
                {t('poke.received', { name: shown })}
              </OneLine>
              {count > 1 && <OneLine style={styles.count}>{t('poke.times', { n: count })}</OneLine>}
            </View>
            <WrittenText numberOfLines={3} side="left" style={styles.text}>
              {said}
            </WrittenText>
          </View>
          <PressScale
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={t('poke.dismiss')}
            onPress={dismiss}
          >
            <Icon name="close" size={18} color={colors.textMuted} />
          </PressScale>
        </View>
        <PokeActions fromId={fromId} name={shown} onDone={dismiss} />
      </KeepsTouch>
    </Moving>
  )
}

interface PokeActionsProps {
  fromId: number
  name: string
  onDone: () => void
}

/** Only for somebody who is in the user's call now. */
function PokeActions({ fromId, name, onDone }: PokeActionsProps) {
  const myId = useChat(({ user }) => user?.id)
  const canPoke = useCall((state) => pokeTargetOf(state, fromId, myId) !== null)
  const [busy, setBusy] = useState(false)
  if (!canPoke) return null
  const pokeBack = async () => {
    const say = sessionToast()
    setBusy(true)
    const result = await sendPoke(fromId, '')
    setBusy(false)
    if (!result.ok) return say(tDynamic(pokeFailureKey(result), { name }))
    say(t('poke.sent', { name }))
    onDone()
  }
  return (
    <View style={styles.actions}>
      <Pressable
        role="button"
        disabled={busy}
        android_ripple={ROW_RIPPLE}
        onPress={() => void pokeBack()}
        style={[styles.action, styles.accent, busy && styles.busy]}
      >
        <OneLine style={[styles.actionText, styles.onAccent]}>{t('poke.back')}</OneLine>
      </Pressable>
      <Pressable role="button" android_ripple={ROW_RIPPLE} onPress={onDone} style={styles.action}>
        <OneLine style={styles.actionText}>{t('poke.dismiss')}</OneLine>
      </Pressable>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    width: '100%',
    maxWidth: 440,
    padding: 12,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
    boxShadow: shadows.menu,
  },
  content: { gap: 12 },
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  badge: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    borderColor: colors.bgTertiary,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accent,
  },
  words: { flex: 1, minWidth: 0, gap: 3 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { ...textStyles.body, fontFamily: fonts.bold, flexShrink: 1, color: colors.textHeading },
  count: {
    ...textStyles.hint,
    fontFamily: fonts.bold,
    flexShrink: 0,
    paddingHorizontal: 7,
    borderRadius: 9,
    color: colors.accent,
    backgroundColor: colors.accentSoft,
  },
  text: { ...textStyles.note, color: colors.textSecondary },
  actions: { flexDirection: 'row', gap: 8 },
  action: {
    flex: 1,
    height: 36,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: colors.bgSecondary,
  },
  accent: { backgroundColor: colors.accent },
  busy: { opacity: 0.6 },
  actionText: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textPrimary },
  onAccent: { color: colors.bgPrimary },
})
