export interface EmojiCellProps {
  emoji: string
  width: number
  onPick: (emoji: string) => void
}
