import { accentA, colors, whiteA } from '@/ui/theme'

/** The night sky of the sign-in screens; all else takes the theme's colours. */
export const authColors = {
  sky: '#101218',
  card: 'rgba(17,19,28,0.96)',
  error: '#f4776a',
  broken: '#ff7a7a',
  violet: '#a78bfa',
  amber: '#e0a03a',
  light: '#ffffff',
  onButton: colors.bgPrimary,
  field: whiteA(0.045),
  fieldEdge: whiteA(0.09),
  fieldActive: accentA(0.07),
  fieldEdgeActive: accentA(0.5),
  track: whiteA(0.1),
  tileHalo: 'rgba(64,212,144,0.22)',
} as const

export const authGradients = {
  sky: [
    'radial-gradient(90% 45% at 85% -5%, rgba(64,212,144,0.16), rgba(64,212,144,0))',
    'radial-gradient(95% 50% at 10% 105%, rgba(124,92,252,0.2), rgba(124,92,252,0))',
    'radial-gradient(55% 30% at 70% 45%, rgba(43,132,255,0.08), rgba(43,132,255,0))',
  ].join(', '),
  title: 'linear-gradient(90deg, #ffffff, #c4f3d9, #40d490, #a78bfa, #ffffff)',
  tile: 'linear-gradient(135deg, #40d490 0%, #1fa968 55%, #577bc1 100%)',
  rim: 'linear-gradient(135deg, rgba(64,212,144,0.45), rgba(255,255,255,0.06) 45%, rgba(167,139,250,0.45))',
  button: `linear-gradient(135deg, ${colors.accent}, ${colors.accentDeep})`,
} as const

/** A note's colours, by its tone. */
export const noteColors = {
  green: { icon: colors.accent, fill: 'rgba(64,212,144,0.08)', edge: 'rgba(64,212,144,0.22)' },
  violet: { icon: authColors.violet, fill: 'rgba(167,139,250,0.08)', edge: 'rgba(167,139,250,0.26)' },
  amber: { icon: colors.busy, fill: 'rgba(240,165,0,0.08)', edge: 'rgba(240,165,0,0.28)' },
  red: { icon: authColors.broken, fill: 'rgba(255,122,122,0.08)', edge: 'rgba(255,122,122,0.28)' },
} as const

export type Tone = keyof typeof noteColors

/** By the strength of a password, from none to very strong. */
export const strengthColors = ['transparent', '#d04144', '#d4b240', '#5ed99a', '#40d490'] as const
