import { useEffect, useState } from 'react'
import { type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated'
import { useCall } from '@/calls/callStore'
import { usePlayer } from '@/media/playerStore'
import { keepAwake } from '@/platform/media/keepAwake'
import { createVoiceRecorder } from '@/platform/media/voiceRecorder'
import { useLatest } from '@/ui/useLatest'
import { type RecordDrag, useRecordDrag } from './recordDrag'
import { createVoiceRecording, type RecordedVoice, type VoiceRecording } from './voiceRecording'

const LEVEL_MS = 100

export interface ComposerRecording extends VoiceRecording {
  /** How loud it is, from 0 to 1. */
  level: SharedValue<number>
  drag: RecordDrag
}

/** The voice notes of one composer. They end with it. */
export function useVoiceRecording(
  onVoice: ((recorded: RecordedVoice) => Promise<void>) | undefined,
): ComposerRecording {
  const level = useSharedValue(0)
  const drag = useRecordDrag()
  const take = useLatest(async (recorded: RecordedVoice) => onVoice?.(recorded))
  const [recording] = useState(() => ({
    level,
    drag,
    ...createVoiceRecording({
      newRecorder: createVoiceRecorder,
      keepAwake,
      isInCall: () => useCall.getState().call !== null,
      pausePlayer: () => usePlayer.getState().playing && usePlayer.getState().pause(),
      onVoice: take,
      onLevel: (now) => level.set(now === 0 ? 0 : withTiming(now, { duration: LEVEL_MS })),
    }),
  }))
  useEffect(() => {
    const stop = useCall.subscribe((now, before) => {
      if (now.incoming && !before.incoming) recording.interrupt()
      if (now.call && !before.call) recording.callBegan()
    })
    return () => {
      stop()
      recording.leave()
    }
  }, [recording])
  const maySend = onVoice !== undefined
  useEffect(() => {
    if (!maySend) recording.interrupt()
  }, [maySend, recording])
  return recording
}
