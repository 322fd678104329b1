import { useEffect, useState } from 'react'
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
    let wanted = true
    const timer = setTimeout(async () => {
      const list = await suggest({ channelId, name, value })
      if (wanted) setFound({ name, value, list: list.slice(0, MOST) })
    }, QUIET_MS)
    return () => {
      wanted = false
      clearTimeout(timer)
    }
  }, [channelId, name, value])

  return found.name === name && found.value === value ? found.list : NONE
}
