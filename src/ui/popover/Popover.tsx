import { useEffect, useRef } from 'react'
import { haptic } from '@/ui/haptics'
import { type OverlayControl, showOverlay } from '@/ui/layers/overlay'
import { useLatest } from '@/ui/useLatest'
import { PopoverLayer } from './PopoverLayer'
import type { PopoverHandle, PopoverOptions } from './popoverTypes'

/** The layer removes the menu when it has faded out; this only catches a fade that never ends. */
const EXIT_MS = 800

/** Opens a menu at a pressed point or beside a control. */
export function openPopover(initial: PopoverOptions): PopoverHandle {
  let options = initial
  const draw = (overlay: OverlayControl) => <PopoverLayer overlay={overlay} options={options} />

  if (options.haptic) haptic(options.haptic)
  const overlay = showOverlay(draw, {
    exitMs: EXIT_MS,
    onClose: () => options.onClose?.(),
    onRemoved: () => options.onClosed?.(),
  })
  return {
    close: overlay.close,
    isOpen: overlay.isOpen,
    update: (changes) => {
      options = { ...options, ...changes }
      // A new function, or the entry would count as unchanged.
      overlay.update((control) => draw(control))
    },
  }
}

interface PopoverProps extends PopoverOptions {
  visible: boolean
}

/** Keeps a menu open while `visible`; closed by the user, it stays closed until `visible` has changed. */
export function Popover({ visible, ...options }: PopoverProps) {
  const handle = useRef<PopoverHandle | null>(null)
  const onClose = useLatest(() => options.onClose?.())
  const onClosed = useLatest(() => options.onClosed?.())
  const open = useLatest(() => openPopover({ ...options, onClose, onClosed }))

  useEffect(() => {
    if (!visible) return
    const opened = open()
    handle.current = opened
    return () => {
      handle.current = null
      opened.close()
    }
  }, [visible, open])

  useEffect(() => {
    if (handle.current?.isOpen()) handle.current.update({ ...options, onClose, onClosed })
  })
  return null
}
