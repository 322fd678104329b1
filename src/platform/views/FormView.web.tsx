import { useEffect, useRef } from 'react'
import { View, type ViewProps } from 'react-native'
import { elementOf } from './elementOf.web'

const stay = (event: Event) => event.preventDefault()

/** Shows password managers which fields belong together. */
export function FormView(props: ViewProps) {
  const view = useRef<View>(null)
  useEffect(() => {
    const form = elementOf(view.current)
    // Its button does the work; a submitted form would reload the page.
    form?.addEventListener('submit', stay)
    return () => form?.removeEventListener('submit', stay)
  }, [])
  return <View {...props} ref={view} role="form" />
}
