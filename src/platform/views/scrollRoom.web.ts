export const scrollRoom = (top: number, bottom: number): object => ({
  scrollPaddingTop: top,
  scrollPaddingBottom: bottom,
})
