export type ScreenTransition = 'ios_from_right' | 'fade_from_bottom' | 'fade'
