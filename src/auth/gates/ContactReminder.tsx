export function ContactReminder() {
  return null
}
