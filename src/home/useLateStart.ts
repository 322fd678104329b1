import { useLayoutEffect, useState } from 'react'

/**
 * For parts that most rows never show: they are built when they are first wanted, and hidden in that drawing,
 * so that they can still come in.
 */
export function useLateStart(wanted: boolean): { built: boolean; on: boolean } {
  const [stage, setStage] = useState<'none' | 'built' | 'ready'>(wanted ? 'ready' : 'none')
  if (wanted && stage === 'none') setStage('built')
  useLayoutEffect(() => {
    if (stage === 'built') setStage('ready')
  }, [stage])
  return { built: stage !== 'none', on: wanted && stage === 'ready' }
}
