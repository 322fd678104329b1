/** Of this picture the system draws the outline only; the app's coloured icon would be a grey square. */
export const SMALL_ICON = 'ic_launcher_monochrome'

/** The notices' package reads titles and texts as HTML; names of persons it takes as they are. */
export const noticeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('\n', '<br>')
