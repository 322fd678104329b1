export function IncomingCallOverlay() {
  return null
}
