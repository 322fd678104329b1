export function PlayerSheet() {
  return null
}
