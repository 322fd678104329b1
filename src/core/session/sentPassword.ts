let sentFor: number | null = null

/**
 * Whose new password went out without an answer; null once the session is heard of again. Should the session end
 * before that, the new password has ended it.
 */
export function notePasswordSent(userId: number | null): void {
  sentFor = userId
}

export const isPasswordSent = (userId: number): boolean => sentFor === userId
