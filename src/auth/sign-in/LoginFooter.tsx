import { Pressable, StyleSheet, Text, View } from 'react-native'
import { AuthLink } from '@/auth/AuthButton'
import { authStyles } from '@/auth/authStyles'
import { openPrivacyPolicy } from '@/auth/openPrivacyPolicy'
import { Avatar } from '@/avatars/Avatar'
import { accountName } from '@/core/session/accountIndex'
import { useAccounts } from '@/core/session/useAccounts'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { useHeld } from '@/ui/motion/usePresence'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'

/** A question and the way that answers it. */
export interface FooterQuestion {
  text: string
  link: string
  onPress: () => void
}

interface LoginFooterProps {
  /** The way back to the account that was left to add another; left out, it is not offered. */
  onReturn?: (id: number) => void
  question?: FooterQuestion
}

export function LoginFooter({ onReturn, question }: LoginFooterProps) {
  const left = useAccounts((state) => state.list.find((account) => account.id === state.returnTo))
  const signedIn = useChat((state) => state.status === 'signedIn')
  // Once signed in, the screen fades out as it was.
  const back = useHeld(left, !signedIn)
  const name = t('accounts.backTo', { name: accountName(back) })
  return (
    <>
      {back && onReturn ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={name}
          onPress={() => onReturn(back.id)}
          style={({ pressed }) => [styles.back, pressed && styles.backPressed]}
        >
          <Icon name="back" size={16} color={colors.textSecondary} />
          <Avatar name={back.displayName || back.username} id={back.id} uri={back.avatar} size={24} />
          <OneLine style={[styles.backText, dirStyle(langDir())]}>{name}</OneLine>
        </Pressable>
      ) : null}
      {question ? (
        <AppText style={authStyles.footer}>
          {question.text}{' '}
          <Text accessibilityRole="link" onPress={question.onPress} style={authStyles.footerLink}>
            {question.link}
          </Text>
        </AppText>
      ) : null}
      <View style={styles.policy}>
        <AuthLink
          label={t('privacy.policy')}
          icon={<Icon name="shield" size={13} color={colors.textMuted} />}
          color={colors.textMuted}
          onPress={() => openPrivacyPolicy()}
        />
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  back: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: 8,
    maxWidth: '100%',
    minHeight: 42,
    marginTop: 20,
    paddingHorizontal: 14,
    borderRadius: 21,
    backgroundColor: whiteA(0.06),
  },
  backPressed: { backgroundColor: whiteA(0.12) },
  policy: { marginTop: 14 },
  backText: { ...textStyles.note, fontFamily: fonts.medium, flexShrink: 1, color: colors.textPrimary },
})
