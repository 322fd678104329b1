export function CallMiniBar(_props: { idle?: boolean }) {
  return null
}
