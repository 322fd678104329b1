import { StyleSheet, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { UserTags } from '@/chat/UserTags'
import type { User } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide, textAt } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'

/** The user as others see them; a press leads to editing it. */
export function OwnCard({ user, onPress }: { user: User; onPress: () => void }) {
  const { id, username, displayName, avatar, bio, status } = user
  const name = displayName || username
  const side = readingSide()
  return (
    <PressScale
      accessibilityRole="button"
      scaleTo={0.98}
      pressedOpacity={0.92}
      onPress={onPress}
      style={[styles.card, readingRow()]}
    >
      <Avatar
        name={name}
        id={id}
        userId={id}
        uri={avatar}
        // As large as "xl", whose smaller dot would lie beside the circle.
        size={80}
        online={status !== 'offline'}
        status={status}
        dotBorder={colors.bgTertiary}
      />
      <View style={styles.texts}>
        <OneLine style={[styles.name, textAt(side, writtenDir(name))]}>{name}</OneLine>
        <View style={[styles.line, readingRow()]}>
          <OneLine style={[styles.handle, dirStyle('ltr')]}>{`@${username}`}</OneLine>
          <UserTags userId={id} />
        </View>
        {bio ? (
          <WrittenText numberOfLines={3} side={side} style={styles.bio}>
            {bio}
          </WrittenText>
        ) : null}
        <View style={[styles.chip, { alignSelf: side === 'right' ? 'flex-end' : 'flex-start' }]}>
          <AppText style={styles.chipText}>{t('settings.editProfile')}</AppText>
        </View>
      </View>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  card: {
    alignItems: 'center',
    gap: 14,
    padding: 14,
    borderRadius: 18,
    backgroundColor: colors.bgTertiary,
  },
  texts: { flex: 1, minWidth: 0, gap: 3 },
  name: { ...textStyles.title, color: colors.textHeading },
  line: { alignItems: 'center', gap: 8 },
  handle: { ...textStyles.note, flexShrink: 1, color: colors.textMuted },
  bio: { ...textStyles.note, color: colors.textSecondary },
  chip: {
    marginTop: 6,
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 10,
    backgroundColor: colors.accentSoft,
  },
  chipText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.accent },
})
