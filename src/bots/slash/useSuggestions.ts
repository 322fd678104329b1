import { useEffect, useState } from 'react'
import { askLater } from '@/core/askLater'
import { suggest } from '../botCalls'
import { type Offers, readSlash, type SlashChoice, typedMusicCommand, wantsSuggestions } from './slashRules'

const QUIET_MS = 280
const MOST = 6
const NONE: SlashChoice[] = []

/** What the argument that is being typed may become, once the typing rests. */
export function useSuggestions(channelId: number, text: string, offers: Offers): SlashChoice[] {
  const [found, setFound] = useState({ name: '', value: '', list: NONE })
  const reading = readSlash(text)
  const cmd = reading?.phase === 'args' ? typedMusicCommand(reading.name, offers) : null
  const value = reading?.rest.trim() ?? ''
  const name = cmd && wantsSuggestions(cmd, value) ? cmd.name : null

  useEffect(() => {
    if (!name) return
    return askLater(
      QUIET_MS,
      () => suggest({ channelId, name, value }),
      (list) => setFound({ name, value, list: list.slice(0, MOST) }),
    )
  }, [channelId, name, value])

  return found.name === name && found.value === value ? found.list : NONE
}
