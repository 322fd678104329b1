import { useEffect, useRef, useState } from 'react'
import { useCall } from '@/calls/callStore'
import { type AudioRoute, type RouteRow, routeRows, routeSheetWanted } from '@/calls/routeRules'

/** Turns the loudspeaker on and off, or lets choose when there is more to choose from. */
export function useRouteChoice() {
  const [rows, setRows] = useState<RouteRow[] | null>(null)
  const isHere = useRef(true)
  useEffect(() => {
    isHere.current = true
    return () => {
      isHere.current = false
    }
  }, [])

  const choose = async () => {
    const { headsetThere, callRoutes, toggleSpeaker } = useCall.getState()
    const answer = headsetThere ? await callRoutes() : null
    if (!answer || !routeSheetWanted(answer.routes)) return toggleSpeaker()
    if (isHere.current) setRows(routeRows(answer.routes, answer.current))
  }
  const close = () => setRows(null)
  const pick = (kind: AudioRoute) => {
    close()
    void useCall.getState().setAudioRoute(kind)
  }
  return { rows, choose, pick, close }
}
