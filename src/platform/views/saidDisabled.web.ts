/** A browser's Pressable sets `aria-disabled` itself, by whether it can be pressed; this name passes it by. */
export const saidDisabled = (isDisabled: boolean) => ({ accessibilityDisabled: isDisabled })
