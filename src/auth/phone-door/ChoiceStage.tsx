import { StyleSheet } from 'react-native'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { ChoiceButton } from '@/auth/ChoiceButton'
import { VerifiedNumber } from '@/auth/VerifiedNumber'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import type { PhoneStageProps } from './phoneStageProps'

/** A number that no account has: it joins an account, or begins one. */
export function ChoiceStage({ flow: { ticket, message }, go }: PhoneStageProps) {
  return (
    <>
      <VerifiedNumber phone={ticket?.phone} onEdit={() => go('phone')} />
      <ChoiceButton
        icon={<Icon name="user-check" size={20} color={colors.accent} />}
        tint={colors.accent}
        title={t('auth.choiceHave')}
        sub={t('auth.choiceHaveSub')}
        onPress={() => go('link')}
      />
      {ticket?.canCreate === false ? (
        <AuthNote tone="amber" icon="ticket" text={t('auth.newNeedsInvite')} style={styles.note} />
      ) : (
        <ChoiceButton
          icon={<Icon name="user-plus" size={20} color={authColors.violet} />}
          tint={authColors.violet}
          title={t('auth.choiceNew')}
          sub={t('auth.choiceNewSub')}
          onPress={() => go('profile')}
        />
      )}
      <AuthError text={message} />
    </>
  )
}

const styles = StyleSheet.create({
  note: { marginTop: 12, marginBottom: 0 },
})
