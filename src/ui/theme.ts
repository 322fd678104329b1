/** The one dark theme. Screens name a colour by its role, so equal values keep their own entries. */
export const colors = {
  bgPrimary: '#0b0c15',
  bgSecondary: '#11131f',
  bgTertiary: '#1a1d2e',
  bgHover: 'rgba(160,170,255,0.05)',
  bgActive: 'rgba(62,230,200,0.12)',
  border: '#22263c',
  borderSubtle: 'rgba(160,170,255,0.08)',
  textHeading: '#ffffff',
  textPrimary: '#eef0ff',
  textSecondary: '#9aa0c0',
  textMuted: '#888eae',
  chName: '#8f95b8',
  chMuted: '#4b5070',
  chHover: 'rgba(160,170,255,0.07)',
  chSelected: 'rgba(106,92,255,0.22)',
  accent: '#3ee6c8',
  accentStrong: '#22d3b6',
  accentDeep: '#14b89e',
  accentSoft: 'rgba(62,230,200,0.14)',
  link: '#3ee6c8',
  /** On the user's own bubbles. */
  linkMine: 'rgba(255,255,255,0.9)',
  success: '#3ee6c8',
  busy: '#f0a500',
  busySoft: 'rgba(240,165,0,0.14)',
  voiceOpen: '#23a55a',
  danger: '#e5484d',
  dangerSoft: 'rgba(229,72,77,0.14)',
  dangerText: '#f4776a',
  verified: '#3ccbc4',
  unread: '#ff5fa2',
  unreadText: '#ffffff',
  indigo: '#5a4cf0',
  indigoDeep: '#4035c7',
  pink: '#ff7ab6',
  bubbleMine: '#5a4cf0',
  bubbleMineText: '#ffffff',
  bubbleOther: '#1a1d2e',
  composerBg: '#1a1d2e',
  composerBorder: 'rgba(160,170,255,0.08)',
  composerBorderFocus: 'rgba(62,230,200,0.45)',
  recordingRing: 'rgba(208,65,68,0.45)',
  composerIcon: '#a4aacb',
  composerOnAccent: '#03241f',
  composerSave: '#f59e0b',
  overlay: 'rgba(3,4,10,0.6)',
  wallGlow: '#1b1640',
  wallLine: 'rgba(62,230,200,0.05)',
  worldFire: '#ff8a3d',
} as const

/** What lies over other colours: press ripples, the black behind menus, shadows. */
export const washes = {
  ripple: 'rgba(255,255,255,0.08)',
  unseen: '#00000001',
  dim: '#000',
  shadow: '#000',
  errorBox: 'rgba(208,65,68,0.1)',
  onPicture: 'rgba(0,0,0,0.45)',
  pressedDark: 'rgba(0,0,0,0.12)',
} as const

export const shadows = {
  menu: '0 8px 28px rgba(0,0,0,0.42)',
  dialog: '0 16px 48px rgba(0,0,0,0.45)',
} as const

/** Weights are families of their own: no numeric weight goes with them. */
export const fonts = {
  regular: 'Estedad-Regular',
  medium: 'Estedad-Medium',
  semibold: 'Estedad-SemiBold',
  bold: 'Estedad-Bold',
  extrabold: 'Estedad-ExtraBold',
} as const

/** Lines as high as the marks over and under Persian letters need them. */
export const ofSize = (fontSize: number) => ({ fontSize, lineHeight: Math.ceil(fontSize * 1.6) })

/** Every text is one of these; where it needs another weight, the family follows. */
export const textStyles = {
  /** Greets on a screen, or names whom it is about. */
  display: { fontFamily: fonts.bold, ...ofSize(22) },
  /** Of pages, dialogs and sheets. */
  title: { fontFamily: fonts.bold, ...ofSize(18) },
  /** Of a part of them. */
  heading: { fontFamily: fonts.bold, ...ofSize(16) },
  /** Names, rows and buttons. */
  label: { fontFamily: fonts.medium, ...ofSize(15) },
  /** Text to read. */
  body: { fontFamily: fonts.regular, ...ofSize(14) },
  /** What stands under a label, and small buttons. */
  note: { fontFamily: fonts.regular, ...ofSize(13) },
  hint: { fontFamily: fonts.regular, ...ofSize(12) },
  /** Times, counts and marks. */
  tiny: { fontFamily: fonts.medium, ...ofSize(11) },
  /** What is typed. A hint takes no line height on Android, and would stand beside the text. */
  field: { fontFamily: fonts.regular, fontSize: 15 },
} as const

/** How far a single line follows a larger font: rows have no more room, and would show the beginnings of words. */
export const lineGrowth = 1.3

export const avatarGradients = [
  ['#ff6aa9', '#e0397a'],
  ['#ff9a52', '#e8651f'],
  ['#25c9ae', '#0f8f80'],
  ['#6f7dff', '#4250e6'],
  ['#b57bff', '#7d3fe8'],
  ['#f2ae3d', '#d98312'],
  ['#4bb8f5', '#1f7fd6'],
  ['#4fcf7a', '#1f9d52'],
  ['#ff7d7d', '#e04352'],
  ['#9aa1ff', '#5c62d6'],
] as const

/** The sign of the user's saved messages. */
export const savedColors = { from: '#2f6f57', to: '#1f4a3c', icon: '#dffbf0' } as const

/** The accent at an opacity, written as given. */
export const accentA = (opacity: number): string => `rgba(62,230,200,${opacity})`

/** White at an opacity, for what stands on coloured bubbles. */
export const whiteA = (opacity: number): string => `rgba(255,255,255,${opacity})`
