/** Of this picture the system draws the outline only; the app's coloured icon would be a grey square. */
export const SMALL_ICON = 'ic_launcher_monochrome'

/** A channel's sound is fixed once it is made, so each way to be alerted has its own. */
export const channelIdFor = (kind: 'calls' | 'messages', way: { sound: boolean; vibrate: boolean }): string =>
  `${kind}-${way.sound ? 'sound' : 'quiet'}-${way.vibrate ? 'buzz' : 'still'}`

/** The notices' package reads titles and texts as HTML; names of persons it takes as they are. */
export const noticeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('\n', '<br>')
