import { memo, type PointerEvent } from 'react'
import { colors } from '@/ui/theme'
import type { EmojiCellProps } from './emojiCellTypes'
import { CELL_DP } from './emojiPanelRules'

const lightUp = (event: PointerEvent<HTMLElement>) => {
  event.currentTarget.style.backgroundColor = colors.bgTertiary
}
const dim = (event: PointerEvent<HTMLElement>) => {
  event.currentTarget.style.backgroundColor = 'transparent'
}

/** A bare element: the panel comes with hundreds, and the usual buttons would hold up its way in. */
export const EmojiCell = memo(function EmojiCell({ emoji, width, onPick }: EmojiCellProps) {
  return (
    <button
      type="button"
      aria-label={emoji}
      onClick={() => onPick(emoji)}
      onPointerDown={lightUp}
      onPointerUp={dim}
      onPointerLeave={dim}
      onPointerCancel={dim}
      style={{ ...style, width }}
    >
      {emoji}
    </button>
  )
})

const style = {
  height: CELL_DP,
  padding: 0,
  border: 0,
  backgroundColor: 'transparent',
  borderRadius: 10,
  fontSize: 27,
  lineHeight: `${CELL_DP}px`,
  textAlign: 'center',
  cursor: 'pointer',
} as const
