import { StyleSheet, TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthRow } from '@/auth/AuthRow'
import { authStyles } from '@/auth/authStyles'
import { useFlowBusy } from '@/auth/flow/flowKit'
import { iranMobileOf } from '@/auth/signInRules'
import { SignupPlaces } from '@/auth/SignupPlaces'
import type { AuthOptions } from '@/core/protocol'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { colors } from '@/ui/theme'
import type { PhoneStageProps } from './phoneStageProps'

interface NumberStageProps extends PhoneStageProps {
  options: AuthOptions
  sendCode: (phone: string) => Promise<unknown>
}

/** Takes the mobile number that a code is texted to. */
export function NumberStage({ flow, dispatch, go, kit, onUsePassword, options, sendCode }: NumberStageProps) {
  const { busy, run } = useFlowBusy(kit)
  const tell = (message: string | null) => dispatch({ type: 'told', message })

  const submit = () =>
    void run(async () => {
      const phone = iranMobileOf(flow.phone)
      if (!phone) return tell(t('auth.phoneInvalid'))
      tell(null)
      try {
        await sendCode(phone)
      } catch (failure) {
        if (kit.mounted()) tell(kit.errorText(failure))
      }
    })

  return (
    <>
      <SignupPlaces signup={options.signup} />
      <AuthRow first label={t('auth.phone')} icon="device" value={flow.phone}>
        {(input) => (
          <TextInput
            {...input}
            // A keyboard that comes up by itself would hide half the screen.
            autoFocus={!softKeyboard.isUsed()}
            editable={!busy}
            onChangeText={(phone) => dispatch({ type: 'typed', phone })}
            keyboardType="phone-pad"
            autoComplete="tel"
            textContentType="telephoneNumber"
            returnKeyType="send"
            // A refused number is corrected at once; browsers know no `submitBehavior`.
            blurOnSubmit={false}
            onSubmitEditing={submit}
            placeholder={t('auth.phonePh')}
          />
        )}
      </AuthRow>
      <AppText style={[authStyles.muted, styles.hint]}>{t('auth.phoneHint')}</AppText>
      <AuthError text={flow.message} />
      <AuthButton
        label={t('auth.sendCode')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={submit}
      />
      <AuthLink label={t('auth.withPassword')} disabled={busy} onPress={() => onUsePassword()} />
      <AuthLink
        label={t('auth.abroadLink')}
        icon={<Icon name="globe" size={14} color={colors.textSecondary} />}
        disabled={busy}
        onPress={() => go('abroad')}
      />
    </>
  )
}

const styles = StyleSheet.create({
  hint: { marginTop: 8 },
})
