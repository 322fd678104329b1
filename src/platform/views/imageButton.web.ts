/** Browsers have no role for it. */
export const imageButton = { accessibilityRole: 'button' } as const
