import { memo, type ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { AppOption } from '@/core/protocol'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { colors, fonts, textStyles } from '@/ui/theme'
import { BotFace } from '../BotFace'
import { BotText } from '../BotText'
import { musicTerm } from '../music/musicCardRules'
import type { SlashItem } from './slashRules'

export const SLASH_ROW_HEIGHT = 50
const OPTIONS_SHOWN = 3

interface SlashRowProps {
  item: SlashItem
  /** Enter takes this one. */
  marked: boolean
  onPick: (item: SlashItem) => void
}

/** One command, or one suggestion for its argument. */
export const SlashRow = memo(function SlashRow({ item, marked, onPick }: SlashRowProps) {
  return (
    <PressScale
      scaleTo={0.98}
      accessibilityRole="button"
      accessibilityLabel={item.kind === 'choice' ? item.choice.name : `/${item.cmd.name}`}
      aria-current={marked}
      onPress={() => onPick(item)}
      style={({ pressed }) => [
        styles.row,
        (pressed || marked) && styles.lit,
        item.kind === 'absent' && styles.absent,
      ]}
    >
      {contentOf(item)}
    </PressScale>
  )
})

function contentOf(item: SlashItem): ReactNode {
  if (item.kind === 'choice') {
    return (
      <>
        <View style={styles.glass}>
          <Icon name="search" size={15} color={colors.textMuted} />
        </View>
        <View style={styles.words}>
          <BotText lines={1} side="left" style={styles.name}>
            {item.choice.name}
          </BotText>
        </View>
      </>
    )
  }
  if ('bot' in item) {
    const { bot, cmd } = item
    const hint = musicTerm('arg', cmd.arg)
    return (
      <>
        <BotFace avatar={bot.avatar} />
        <Words name={cmd.name} about={musicTerm('cmd', cmd.name)}>
          {hint && <Hint text={hint} />}
        </Words>
        {cmd.dj && <Text style={styles.dj}>DJ</Text>}
      </>
    )
  }
  const { app, cmd, kind } = item
  return (
    <>
      <BotFace avatar={app.avatar} />
      <Words name={cmd.name} about={kind === 'appform' ? t('apps.fillOptions') : cmd.description}>
        {cmd.options?.slice(0, OPTIONS_SHOWN).map((option) => (
          <OptionHint key={option.name} {...option} />
        ))}
      </Words>
      <View style={styles.owner}>
        <BotText lines={1} style={styles.ownerName}>
          {app.name}
        </BotText>
      </View>
    </>
  )
}

interface WordsProps {
  name: string
  about: string | null | undefined
  children: ReactNode
}

const Words = ({ name, about, children }: WordsProps) => (
  <View style={styles.words}>
    <View style={styles.line}>
      <View style={styles.command}>
        <BotText lines={1} style={styles.name}>{`/${name}`}</BotText>
      </View>
      {children}
    </View>
    {about ? (
      <BotText lines={1} side="left" fallback={langDir()} style={styles.about}>
        {about}
      </BotText>
    ) : null}
  </View>
)

const Hint = ({ text, filled = false }: { text: string; filled?: boolean }) => (
  <View style={[styles.hint, filled && styles.needed]}>
    <BotText lines={1} style={styles.hintText}>
      {text}
    </BotText>
  </View>
)

const OptionHint = ({ name, required }: AppOption) => <Hint text={name} filled={required} />

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: SLASH_ROW_HEIGHT,
    paddingHorizontal: 12,
  },
  lit: { backgroundColor: colors.chHover },
  absent: { opacity: 0.6 },
  glass: { width: 28, alignItems: 'center' },
  words: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5, overflow: 'hidden' },
  command: { flexShrink: 0, maxWidth: '100%' },
  name: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textPrimary },
  // Two lines stand within the row with a larger font too.
  about: { ...textStyles.hint, lineHeight: 18, color: colors.textMuted },
  hint: {
    flexShrink: 1,
    minWidth: 0,
    paddingHorizontal: 6,
    borderRadius: 7,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
  needed: { backgroundColor: colors.bgTertiary },
  hintText: { ...textStyles.tiny, color: colors.textMuted },
  dj: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.accent },
  owner: { maxWidth: '34%' },
  ownerName: { ...textStyles.tiny, fontFamily: fonts.regular, color: colors.textMuted },
})
