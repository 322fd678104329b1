/** For a list below a text field: the keyboard goes once a finger moves the list. */
export const hideOnDrag = { keyboardDismissMode: 'on-drag' } as const
