const OTHER = '#475569'

/** The service may name only these. */
export const BADGE_COLORS = [
  '#7c3aed',
  '#dc2626',
  '#2563eb',
  '#15803d',
  '#be185d',
  '#c2410c',
  '#0f766e',
  OTHER,
]

export const tagColors = { admin: '#dc2626', streamer: '#7c3aed', plus: '#db2777', other: OTHER } as const
