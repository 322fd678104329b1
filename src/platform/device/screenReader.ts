import { useEffect, useState } from 'react'
import { AccessibilityInfo } from 'react-native'

export function useScreenReader(): boolean {
  const [isOn, setOn] = useState(false)
  useEffect(() => {
    let isHere = true
    AccessibilityInfo.isScreenReaderEnabled().then(
      (enabled) => isHere && setOn(enabled),
      () => undefined,
    )
    const changes = AccessibilityInfo.addEventListener('screenReaderChanged', setOn)
    return () => {
      isHere = false
      changes.remove()
    }
  }, [])
  return isOn
}
