'use dom'
import { type DOMImperativeFactory, type DOMProps, useDOMImperativeHandle } from 'expo/dom'
import { type Ref, useEffect, useState } from 'react'
import { Camera } from '../camera/camera.web'
import { fromBase64, toBase64 } from './base64'
import { CallVoice } from './callVoice.web'
import type { VoiceOrder, VoiceReport } from './voiceOrders'

export interface VoicePageHandle extends DOMImperativeFactory {
  order: (json: unknown) => void
}

interface VoicePageProps {
  ref?: Ref<VoicePageHandle>
  report: (json: string) => Promise<void>
  dom?: DOMProps
}

/** Sound and camera of calls on a phone, in a page that nobody sees: only a browser has what it takes. */
export default function VoicePage({ ref, report }: VoicePageProps) {
  const [tell] = useState(() => (message: VoiceReport) => void report(JSON.stringify(message)))
  const [tellEvent] = useState(
    () => (event: string, payload: object & { data?: Uint8Array }, camera?: true) => {
      const { data } = payload
      tell({ event, payload: data ? { ...payload, data: toBase64(data) } : payload, camera })
    },
  )
  const [voice] = useState(() => new CallVoice(tellEvent))
  const [camera] = useState(() => new Camera((event, payload) => tellEvent(event, payload, true)))

  async function carryOut({ id, name, args, camera: isForCamera }: VoiceOrder): Promise<void> {
    const part = isForCamera ? camera : voice
    const run = part[name as never] as (...args: unknown[]) => unknown
    const values = isForCamera ? args : args.map((arg) => (typeof arg === 'string' ? fromBase64(arg) : arg))
    try {
      await run.apply(part, values)
      if (id) tell({ done: id })
    } catch (error) {
      if (id) tell({ done: id, error: error instanceof Error ? error.message : String(error) })
    }
  }

  useDOMImperativeHandle(
    ref ?? null,
    () => ({ order: (json) => void carryOut(JSON.parse(String(json))) }),
    [],
  )
  useEffect(() => tell({ ready: true }), [tell])
  return null
}
