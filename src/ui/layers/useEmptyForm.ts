import { useState } from 'react'
import { useFormRequest } from './useFormRequest'

/** A form dialog that opens empty each time: what was typed, and the request that sends it. */
export function useEmptyForm<Fields extends object>(empty: Fields, onClose: () => void) {
  const { submitting, error, setError, reset, send } = useFormRequest()
  const [fields, setFields] = useState(empty)
  const clear = () => {
    reset()
    setFields(empty)
  }
  return {
    fields,
    setError,
    /** An error speaks of what stood there before. */
    edit(change: Partial<Fields>) {
      setError(null)
      setFields((now) => ({ ...now, ...change }))
    },
    /** As that of `useFormRequest`; what has been sent leaves the form. */
    send: (async (ask, errorText) => {
      const sent = await send(ask, errorText)
      if (sent?.isOpen) clear()
      return sent
    }) as typeof send,
    /** For the dialog. */
    dialog: {
      error,
      submitting,
      onClose() {
        clear()
        onClose()
      },
    },
  }
}
