import { useEffect, useId } from 'react'
import { create } from 'zustand'
import { TopCard } from '@/ui/OnTop'
import { useLatest } from '@/ui/useLatest'
import { ToastCard } from './ToastCard'

/** The active layers; the last one is on top and draws what must be seen above all. */
const useLayers = create<{ stack: string[] }>()(() => ({ stack: [] }))

function leaveStack(id: string): void {
  useLayers.setState(({ stack }) => ({ stack: stack.filter((other) => other !== id) }))
}

function enterStack(id: string): void {
  useLayers.setState(({ stack }) => ({ stack: [...stack.filter((other) => other !== id), id] }))
}

interface ToastLayerProps {
  active: boolean
  /** Another window has opened above this one. */
  onCovered?: () => void
}

/**
 * A modal window covers whatever the window below it draws, so each brings a toast layer of its own.
 * Pass its `visible`: the toast moves back down when the window starts to close.
 */
export function ToastLayer({ active, onCovered }: ToastLayerProps) {
  const id = useId()
  const onTop = useLayers(({ stack }) => stack.at(-1) === id)
  const isCovered = useLayers(({ stack }) => stack.includes(id) && stack.at(-1) !== id)
  const covered = useLatest(() => onCovered?.())
  useEffect(() => {
    if (isCovered) covered()
  }, [isCovered, covered])

  useEffect(() => {
    if (!active) return
    enterStack(id)
    return () => leaveStack(id)
  }, [active, id])

  if (!active || !onTop) return null
  return (
    <>
      <TopCard />
      <ToastCard />
    </>
  )
}

export function ToastHost() {
  return <ToastLayer active />
}
