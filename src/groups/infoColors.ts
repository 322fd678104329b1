export const infoColors = {
  owner: '#f0c14b',
  /** Over the picture behind somebody's profile. */
  veil: 'rgba(22,24,29,0.35)',
} as const
