import { memo } from 'react'
import { DateSeparator } from './DateSeparator'
import type { MessageCellProps } from './messageListTypes'

/** One row of the list with the day that begins with it. */
export const MessageCell = memo(function MessageCell({ dateLabel, children }: MessageCellProps) {
  return (
    <>
      {dateLabel !== '' && <DateSeparator label={dateLabel} />}
      {children}
    </>
  )
})
