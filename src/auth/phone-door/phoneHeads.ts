import type { StageHead } from '@/auth/flow/flowKit'
import { t } from '@/i18n/text'
import type { PhoneStage } from './phoneFlow'

/** What stands above each stage of the phone door. */
export function phoneHead(stage: PhoneStage, intent: 'login' | 'register'): StageHead {
  const later = { compact: true, hold: true }
  switch (stage) {
    case 'phone':
      return intent === 'register'
        ? { title: t('auth.phoneTitleRegister'), sub: t('auth.phoneSubRegister') }
        : { title: t('auth.phoneTitle'), sub: t('auth.phoneSub') }
    case 'code':
      return { title: t('auth.codeTitlePhone'), sub: t('auth.codeSubPhone'), hold: true }
    case 'choice':
      return { title: t('auth.choiceTitle'), sub: t('auth.choiceSub'), ...later }
    case 'link':
      return { title: t('auth.linkTitle'), sub: t('auth.linkSub'), ...later }
    case 'profile':
      return { title: t('auth.profileTitle'), sub: t('auth.profileSub'), ...later }
    case 'abroad':
      return { title: t('auth.abroadTitle'), sub: t('auth.abroadSub'), ...later }
  }
}
