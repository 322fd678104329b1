/** A browser makes the sound of calls in the app's own page. */
export function VoiceHost() {
  return null
}
