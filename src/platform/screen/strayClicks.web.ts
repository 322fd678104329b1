const CONTROLS = '[tabindex], a, button, input, textarea, label'
/** A mouse that moved less than this, in px, has only pressed. */
const DRAG = 8

interface Place {
  x: number
  y: number
}

interface Press {
  target: Element
  /** What the target belongs to; the target itself may be drawn anew under the finger. */
  control: Element
  isTouch: boolean
  /** Where the pointer was, and what it pressed. */
  pointer: Place
  place: Place
}

const areApart = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y) >= DRAG

const controlOf = (target: Element) => target.closest(CONTROLS) ?? target

/** What moved along with the mouse was dragged: a sheet, by one of its buttons. A link may have got words marked. */
const wasDragged = ({ target, pointer, place }: Press, end: Place) =>
  areApart(pointer, end) &&
  (areApart(place, target.getBoundingClientRect()) || getSelection()?.containsNode(target, true))

/**
 * After a touch a browser clicks on whatever lies under the finger by then: the ground of a menu that the long
 * press has just opened, or a row that has moved there. Only what was touched may be clicked.
 */
export function dropStrayClicks(): void {
  let press: Press | null = null
  const onDown = ({ pointerType, target, x, y }: PointerEvent) => {
    press = null
    if (!(target instanceof Element)) return
    const place = target.getBoundingClientRect()
    press = {
      target,
      control: controlOf(target),
      isTouch: pointerType === 'touch',
      pointer: { x, y },
      place,
    }
  }
  const onClick = (event: MouseEvent) => {
    // Keys click too, without a count.
    if (!event.isTrusted || event.detail === 0) return
    const { target } = event
    const started = press
    press = null
    if (!started || !(target instanceof Element)) return
    const isMeant = started.isTouch
      ? controlOf(target).contains(started.control)
      : !started.target.isConnected || !wasDragged(started, event)
    if (isMeant) return
    event.preventDefault()
    event.stopPropagation()
  }
  window.addEventListener('pointerdown', onDown, true)
  window.addEventListener('click', onClick, true)
}
