'use dom'
import { type DOMImperativeFactory, type DOMProps, useDOMImperativeHandle } from 'expo/dom'
import { type Ref, useEffect, useState } from 'react'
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

/** The sound of calls on a phone, in a page that nobody sees: only a browser has what it takes. */
export default function VoicePage({ ref, report }: VoicePageProps) {
  const [tell] = useState(() => (message: VoiceReport) => void report(JSON.stringify(message)))
  const [voice] = useState(
    () =>
      new CallVoice((event, payload) => {
        const isFrame = event === 'onFrame' && 'data' in payload
        tell({ event, payload: isFrame ? { ...payload, data: toBase64(payload.data) } : payload })
      }),
  )

  async function carryOut({ id, name, args }: VoiceOrder): Promise<void> {
    const run = voice[name] as (...args: unknown[]) => unknown
    const values = args.map((arg) => (typeof arg === 'string' ? fromBase64(arg) : arg))
    try {
      await run.apply(voice, values)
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
