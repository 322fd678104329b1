/** Colours that apps and music bots count on; the rest of a card wears the theme. */
export const botColors = {
  stripe: '#4e5058',
  link: '#00a8fc',
  caption: '#fff',
  primary: '#5865f2',
  success: '#248046',
  danger: '#da373c',
  error: '#f04747',
  warning: '#faa61a',
  successEdge: 'rgba(64,212,144,0.55)',
  noteEdge: 'rgba(160,170,255,0.28)',
  note: 'rgba(17,19,31,0.86)',
} as const
