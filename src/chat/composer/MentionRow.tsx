import { memo, type ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { type Direction, langDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { MentionCandidate } from '@/messaging/messages/mentionRules'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

export const MENTION_ROW_HEIGHT = 44

const HEX = /^#([\da-f]{3}|[\da-f]{6})$/i

interface Look {
  icon: ReactNode
  name: string
  nameDirection: Direction
  note: string
  noteDirection: Direction
}

const at = (color: string) => <Icon name="at" size={18} color={color} />

function lookOf(item: MentionCandidate): Look {
  if (item.kind === 'special') {
    return {
      icon: at(colors.accent),
      name: `@${item.word}`,
      nameDirection: 'ltr',
      note: t(item.word === 'everyone' ? 'chat.mentionEveryone' : 'chat.mentionHere'),
      noteDirection: langDir(),
    }
  }
  if (item.kind === 'role') {
    const { name, color, mentionable } = item.r
    return {
      icon: at(color && HEX.test(color) ? color : colors.accent),
      name,
      nameDirection: writtenDir(name),
      note: t(mentionable === false ? 'chat.mentionRoleStrong' : 'chat.mentionRole'),
      noteDirection: langDir(),
    }
  }
  const { id, username, avatar, online } = item.m
  const name = item.m.name || username
  return {
    icon: (
      <Avatar name={name} id={id} userId={id} uri={avatar} size={28} online={online} oneLetter={!avatar} />
    ),
    name,
    nameDirection: writtenDir(name),
    note: `@${username}`,
    noteDirection: 'ltr',
  }
}

interface MentionRowProps {
  item: MentionCandidate
  /** Enter picks this one. */
  marked: boolean
  onPick: (item: MentionCandidate) => void
}

export const MentionRow = memo(function MentionRow({ item, marked, onPick }: MentionRowProps) {
  const { icon, name, nameDirection, note, noteDirection } = lookOf(item)
  return (
    <PressScale
      scaleTo={0.98}
      accessibilityRole="button"
      accessibilityLabel={`${name} ${note}`}
      onPress={() => onPick(item)}
      style={({ pressed }) => [styles.row, (pressed || marked) && styles.lit]}
    >
      <View style={styles.icon}>{icon}</View>
      <View style={styles.texts}>
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={1.2}
          style={[styles.name, textAt('left', nameDirection)]}
        >
          {name}
        </Text>
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={1.2}
          style={[styles.note, textAt('left', noteDirection)]}
        >
          {note}
        </Text>
      </View>
    </PressScale>
  )
})

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: MENTION_ROW_HEIGHT,
    paddingHorizontal: 12,
  },
  lit: { backgroundColor: colors.chHover },
  icon: { width: 28, alignItems: 'center' },
  texts: { flex: 1 },
  // Both lines stand within the row with a larger font too.
  name: { ...textStyles.note, fontFamily: fonts.medium, lineHeight: 20, color: colors.textPrimary },
  note: { ...textStyles.tiny, fontFamily: fonts.regular, lineHeight: 16, color: colors.textMuted },
})
