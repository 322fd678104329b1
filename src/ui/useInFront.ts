import { useNavigation } from 'expo-router'
import { useIsHere } from './useIsHere'
import { useLatest } from './useLatest'

/** Tells whether this screen is the one on top: a late answer may find the user gone, or further on. */
export function useInFront(): () => boolean {
  const navigation = useNavigation()
  const isHere = useIsHere()
  return useLatest(() => isHere() && navigation.isFocused())
}
