import { SPEAKING_LEVEL } from './callMedia'
import { useCallPrefs } from './callPrefs'
import { isLineAway, useCall } from './callStore'

/** Whether somebody is heard: one value, for a voice's level changes many times a second. */
export function useSpeaks(userId: number, isMe: boolean): boolean {
  const isSilenced = useCallPrefs(({ volumes }) => volumes[userId] === 0)
  return useCall((state) => {
    if (isMe) return state.selfSpeaking && !state.muted && !isLineAway(state)
    return !state.deafened && !isSilenced && (state.levels[userId] ?? 0) > SPEAKING_LEVEL
  })
}
