/** What the bar above a message's menu offers. */
export const REACTION_EMOJIS = ['❤\ufe0f', '👍', '😂', '😮', '😢', '🔥', '🙏', '👎'] as const

/** What a double tap gives. */
export const QUICK_REACTION = REACTION_EMOJIS[0]
