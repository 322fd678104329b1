import { useState } from 'react'
import { useCall } from '@/calls/callStore'
import { type AudioRoute, type RouteRow, routeRows, routeSheetWanted } from '@/calls/routeRules'
import { useNewest } from '@/ui/useNewest'

/** Turns the loudspeaker on and off, or lets choose when there is more to choose from. */
export function useRouteChoice() {
  const [rows, setRows] = useState<RouteRow[] | null>(null)
  const askAnew = useNewest()

  const choose = async () => {
    const isWanted = askAnew()
    const { headsetThere, callRoutes, toggleSpeaker } = useCall.getState()
    const answer = headsetThere ? await callRoutes() : null
    if (!answer || !routeSheetWanted(answer.routes)) return toggleSpeaker()
    if (isWanted()) setRows(routeRows(answer.routes, answer.current))
  }
  const close = () => setRows(null)
  const pick = (kind: AudioRoute) => {
    close()
    void useCall.getState().setAudioRoute(kind)
  }
  return { rows, choose, pick, close }
}
