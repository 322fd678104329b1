/** A browser's window is measured without the keyboard. */
export const useKeyboardInset = (): number => 0
