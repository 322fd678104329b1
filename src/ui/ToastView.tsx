import { useEffect, useId } from 'react'
import { create } from 'zustand'
import { TopCard } from './OnTop'
import { ToastCard } from './ToastCard'

/** The active layers; the last one is on top and draws what must be seen above all. */
const useLayers = create<{ stack: string[] }>()(() => ({ stack: [] }))

function leaveStack(id: string): void {
  useLayers.setState(({ stack }) => ({ stack: stack.filter((other) => other !== id) }))
}

function enterStack(id: string): void {
  useLayers.setState(({ stack }) => ({ stack: [...stack.filter((other) => other !== id), id] }))
}

/**
 * A modal window covers whatever the window below it draws, so each brings a toast layer of its own.
 * Pass its `visible`: the toast moves back down when the window starts to close.
 */
export function ToastLayer({ active }: { active: boolean }) {
  const id = useId()
  const onTop = useLayers(({ stack }) => stack.at(-1) === id)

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
