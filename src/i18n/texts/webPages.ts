export const webPagesTexts = {
  'games.title': { fa: 'بازی\u200cها', en: 'Games' },
  'games.loadFailed': {
    fa: 'بارگذاری نشد. اتصال را بررسی کنید و دوباره امتحان کنید.',
    en: 'Could not load this. Check the connection and try again.',
  },
  'games.inCall': { fa: 'متصل به صدا', en: 'Voice connected' },
  'world.entry': { fa: 'اتاق سه\u200cبعدی', en: '3D Room' },
  'world.beta': { fa: 'آزمایشی', en: 'Test' },
} as const
