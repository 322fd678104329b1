import { accentA, colors } from '@/ui/theme'

/** Of the servers tab; the theme's colours stay its ground. */
export const home = {
  /** What is alive: people in voice, who is online, the connection. */
  ink: colors.accent,
  /** On a surface in `ink`. */
  inkDark: '#06180e',
  gold: '#f5b544',
  chip: '#3ef0a0',
  chipBg: 'rgba(62,240,160,0.12)',
  /** Behind a row that is open. */
  openBg: '#2d3036',
  accentA,
  /** Under a server's banner until it has come, or in its place. */
  banner: 'linear-gradient(135deg, #0f2a1f 0%, #173d2c 60%, #0a1712 100%)',
} as const
