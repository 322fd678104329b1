export const accountsTexts = {
  'accounts.title': { fa: 'حساب\u200cها', en: 'Accounts' },
  'accounts.add': { fa: 'افزودن حساب', en: 'Add account' },
  'accounts.addHint': {
    fa: 'تا {n} حساب، بدون واردکردن دوباره\u200cی رمز',
    en: 'Up to {n} accounts, no password needed to switch',
  },
  'accounts.full': {
    fa: 'روی این گوشی حداکثر {n} حساب می\u200cتوانید داشته باشید. برای افزودن حساب تازه، از یکی خارج شوید.',
    en: 'You can keep up to {n} accounts on this phone. Sign out of one to add another.',
  },
  'accounts.current': { fa: 'حساب فعلی', en: 'Current account' },
  'accounts.switchTo': { fa: 'رفتن به {name}', en: 'Switch to {name}' },
  'accounts.backTo': { fa: 'بازگشت به {name}', en: 'Back to {name}' },
  'accounts.switching': { fa: 'رفتن به {name}…', en: 'Switching to {name}…' },
  'accounts.adding': { fa: 'افزودن حساب…', en: 'Adding an account…' },
  'accounts.endCallTitle': { fa: 'تماس تمام شود؟', en: 'End the call?' },
  'accounts.endCallSwitch': {
    fa: 'با رفتن به {name} تماس فعلی تمام می\u200cشود.',
    en: 'Switching to {name} ends the current call.',
  },
  'accounts.endCallAdd': {
    fa: 'برای افزودن حساب، تماس فعلی تمام می\u200cشود.',
    en: 'Adding an account ends the current call.',
  },
  'accounts.endCallConfirm': { fa: 'پایان تماس', en: 'End call' },
  'accounts.signedOut': {
    fa: 'نشست {name} روی این گوشی تمام شد؛ دوباره وارد شوید.',
    en: '{name} was signed out on this phone. Sign in again.',
  },
  'accounts.removeTitle': { fa: 'خروج از {name}؟', en: 'Sign out of {name}?' },
  'accounts.removeBody': {
    fa: 'این حساب از این گوشی برداشته می\u200cشود و اعلان\u200cهایش دیگر نمی\u200cآید. برای برگشتن باید دوباره وارد شوید.',
    en: 'The account is removed from this phone and its notifications stop. To come back you sign in again.',
  },
  'accounts.remove': { fa: 'خروج', en: 'Sign out' },
  'session.banned': { fa: 'حساب شما مسدود شده است', en: 'Your account has been banned' },
} as const
