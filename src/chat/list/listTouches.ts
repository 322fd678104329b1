/** How the message list takes fingers. */
export const listTouches = (scrollEnabled: boolean) =>
  ({ scrollEnabled, keyboardDismissMode: 'on-drag', keyboardShouldPersistTaps: 'handled' }) as const
