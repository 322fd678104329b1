import { memo, useState } from 'react'
import { DateSeparator } from './DateSeparator'
import { freshKindOf } from './messageKeys'
import type { MessageCellProps } from './messageListTypes'
import { RowEntrance } from './RowEntrance'

/** One row of the list with the day that begins with it. */
export const MessageCell = memo(function MessageCell({ cellKey, dateLabel, children }: MessageCellProps) {
  const [isNew] = useState(() => freshKindOf(cellKey) === 'slide')
  const content = (
    <>
      {dateLabel !== '' && <DateSeparator label={dateLabel} />}
      {children}
    </>
  )
  return isNew ? <RowEntrance>{content}</RowEntrance> : content
})
