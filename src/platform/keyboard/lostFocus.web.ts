import type { Unlisten } from '@/platform/types'
import { canHaveFocus, focusPlace, type FocusPlace, isByKeys, isByTab, placeOf, refocus } from './refocus.web'

/** How often to look whether a control that rests can have the focus again. */
const REST_MS = 100
/** So many times at most, unless it says that it is busy. */
const PATIENCE = 10

const areas = new Set<HTMLElement>()

/** What floats above all screens, such as the card of a second call, gives the focus back to them. */
function catchOutside({ target }: FocusEvent): void {
  const element = target as HTMLElement
  if ([...areas].some((area) => area.contains(element))) return
  setTimeout(() => {
    if (document.activeElement === document.body && !canHaveFocus(element)) refocus(null)
  })
}

if (typeof window !== 'undefined' && typeof window.addEventListener === 'function')
  window.addEventListener('focusout', catchOutside)

/**
 * What is pressed may go, hide or rest by that, and the browser then leaves the focus nowhere. Here it falls to
 * what stands nearest, or waits for what only rests. `note` hears each place that has the focus.
 */
export function catchFocus(area: HTMLElement, note: (place: FocusPlace) => void = () => {}): Unlisten {
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Whose press has brought the focus to where it is, such as a button that opens a search. */
  let opener: EventTarget | null = null

  function look(place: FocusPlace, hasRested: boolean, looks = 0): void {
    const { element } = place
    if (document.activeElement !== document.body || !area.isConnected || !isByKeys()) return
    const rests = element.isConnected && element.matches(':disabled')
    if (rests && (element.ariaBusy === 'true' || looks < PATIENCE))
      timer = setTimeout(() => look(place, true, looks + 1), REST_MS)
    else if (!canHaveFocus(element) && opener instanceof HTMLElement && canHaveFocus(opener)) opener.focus()
    // Else it was left on purpose.
    else if (hasRested || !canHaveFocus(element)) focusPlace(place)
  }

  const follow = ({ target, type, relatedTarget }: FocusEvent) => {
    clearTimeout(timer)
    if (type === 'focusin') opener = isByTab() ? null : relatedTarget
    const place = placeOf(target as HTMLElement, area)
    note(place)
    // By then it may be back.
    const hasRested = !canHaveFocus(place.element)
    if (type === 'focusout') timer = setTimeout(() => look(place, hasRested))
  }
  areas.add(area)
  area.addEventListener('focusin', follow)
  area.addEventListener('focusout', follow)
  return () => {
    clearTimeout(timer)
    areas.delete(area)
    area.removeEventListener('focusin', follow)
    area.removeEventListener('focusout', follow)
  }
}
