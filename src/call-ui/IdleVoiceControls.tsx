export function IdleVoiceTop() {
  return null
}

export function IdleVoiceControls(_props: { size?: number }) {
  return null
}
