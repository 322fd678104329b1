import { createContext } from 'react'
import {
  type Box,
  CENTER,
  type Look,
  lookAtCaret,
  LOOK_REACH,
  lookVector,
  type MascotMode,
  mascotMode,
  sameLook,
  type Secret,
} from './mascotRules'

interface FieldEntry {
  secret: Secret
  /** Characters before the caret. */
  caret: number
  rect: Box | null
  iconLeft: boolean
}

export interface MascotState {
  mode: MascotMode
  /** null while no field has the focus. */
  look: Look | null
  focusId: string | null
}

type MascotListener = (state: MascotState) => void

export const IDLE_MASCOT: MascotState = { mode: 'look', look: null, focusId: null }

const sameBox = (a: Box, b: Box) => a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height

/** Watches the fields of one sign-in screen and tells the cat what to do. */
export class MascotController {
  private focusId: string | null = null
  private mascotRect: Box | null = null
  private readonly fields = new Map<string, FieldEntry>()
  private readonly listeners = new Set<MascotListener>()
  private last = IDLE_MASCOT

  /** Reports come in any order, so a field is known from its first one. */
  entry(id: string): FieldEntry {
    let field = this.fields.get(id)
    if (!field) {
      field = { secret: null, caret: 0, rect: null, iconLeft: false }
      this.fields.set(id, field)
    }
    return field
  }

  focus(id: string, iconLeft: boolean, rect?: Box): void {
    this.focusId = id
    this.change(id, rect ? { iconLeft, rect } : { iconLeft })
  }

  blur(id: string): void {
    if (this.focusId !== id) return
    this.focusId = null
    this.emit()
  }

  setRect(id: string, rect: Box): void {
    this.change(id, { rect })
  }

  setCaret(id: string, caret: number): void {
    this.change(id, { caret })
  }

  setSecret(id: string, secret: Secret): void {
    this.change(id, { secret })
  }

  remove(id: string): void {
    this.fields.delete(id)
    if (this.focusId === id) this.focusId = null
    this.emit()
  }

  setMascotRect(rect: Box): void {
    if (this.mascotRect && sameBox(rect, this.mascotRect)) return
    this.mascotRect = rect
    this.emit()
  }

  state(): MascotState {
    const field = this.focusId === null ? undefined : this.fields.get(this.focusId)
    if (!field) return IDLE_MASCOT
    const mode = mascotMode(true, field.secret)
    return { mode, look: mode === 'look' ? this.lookAt(field) : CENTER, focusId: this.focusId }
  }

  subscribe(listener: MascotListener): () => void {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  emit(): void {
    const state = this.state()
    const { last } = this
    if (state.mode === last.mode && state.focusId === last.focusId && sameLook(state.look, last.look)) return
    this.last = state
    for (const listener of [...this.listeners]) {
      // A listener may have reported something that made, and told, a newer state.
      if (this.last !== state) return
      listener(state)
    }
  }

  private change(id: string, news: Partial<FieldEntry>): void {
    Object.assign(this.entry(id), news)
    if (this.focusId === id) this.emit()
  }

  private lookAt(field: FieldEntry): Look {
    if (!this.mascotRect || !field.rect) return lookVector(0, LOOK_REACH)
    return lookAtCaret(this.mascotRect, field.rect, field.caret, field.iconLeft)
  }
}

export const AuthMascotContext = createContext<MascotController | null>(null)
/** The field that a password input stands in. */
export const AuthFieldContext = createContext<{ controller: MascotController; id: string } | null>(null)
/** Raised when the screen has moved its content, so that boxes are measured again. */
export const AuthLayoutTickContext = createContext(0)
