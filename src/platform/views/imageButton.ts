/** The role of a picture that can be pressed. */
export const imageButton = { accessibilityRole: 'imagebutton' } as const
