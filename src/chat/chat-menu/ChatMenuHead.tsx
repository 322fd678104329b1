import { Avatar, SavedAvatar } from '@/avatars/Avatar'
import { StyleSheet, Text, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'
import { OneLine } from '@/ui/OneLine'
import { textAt } from '@/ui/textAt'
import { colors, fonts, shadows } from '@/ui/theme'

export const CHAT_MENU_WIDTH = 240

/** Stands above the menu and tells which chat it is for. */
export function ChatMenuHead({ conv, hint }: { conv: Conversation; hint: string }) {
  const { id, type, isSaved, avatar, otherUser } = conv
  const name = isSaved ? t('chats.saved') : conv.name
  return (
    <View style={styles.head}>
      {isSaved ? (
        <SavedAvatar size="sm" />
      ) : (
        <Avatar size="sm" name={name} id={type === 'group' ? id : otherUser?.id} uri={avatar} />
      )}
      <View style={styles.words}>
        <OneLine style={[styles.name, textAt('left', writtenDir(name))]}>{name}</OneLine>
        {hint !== '' && (
          <Text numberOfLines={1} style={[styles.hint, textAt('left', writtenDir(hint))]}>
            {hint}
          </Text>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  head: {
    width: CHAT_MENU_WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 9,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.menu,
  },
  words: { flex: 1, minWidth: 0 },
  name: {
    color: colors.textHeading,
    fontFamily: fonts.bold,
    fontSize: 15,
    lineHeight: 22,
  },
  hint: {
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 12,
    lineHeight: 18,
  },
})
