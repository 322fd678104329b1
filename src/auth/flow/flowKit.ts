import { useEffect, useLayoutEffect, useState } from 'react'
import { type GateStep, gateStepOf, maySetPasswordNow } from '@/auth/signInRules'
import type { Session } from '@/core/protocol'
import { formErrorText } from '@/core/service/serverErrorText'
import { AccountsFullError, MAX_ACCOUNTS } from '@/core/session/accountIndex'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { backKey } from '@/platform/screen/backKey'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'

const NOTICE_MS = 4000

/** The answer to every way of signing in. */
export type SignInReply = Session

export interface FinishOptions {
  /** As it was typed for this sign-in. */
  password?: string
  /** The password was forgotten. */
  forgot?: boolean
  /** A confirmed number was added to an account that existed before. */
  linked?: boolean
  /** Told once signed in. */
  toast?: string
}

/** What a stage of the sign-in screen shows above its form. */
export interface StageHead {
  title: string
  sub?: string
  compact?: boolean
  /** A change of language would throw away what was reached. */
  hold?: boolean
}

export interface OpenGate {
  step: GateStep
  opts: FinishOptions
}

export interface GateProps<Step extends GateStep> {
  step: Step
  /** Of the sign-in that was refused: it ends as it would have ended without the gate. */
  opts: FinishOptions
  kit: FlowKit
  /** Closes the gate; the text tells why. */
  onDone: (text?: string) => void
}

interface FlowScreen {
  isShown(): boolean
  openGate(gate: OpenGate): void
  askNewPassword(reply: SignInReply): void
}

/** Shared by the sign-in screen and its stages: one request at a time, and one way into the app. */
export interface FlowKit {
  readonly busy: boolean
  /** false while another request runs. */
  claim(): boolean
  release(): void
  mounted(): boolean
  errorText(error: unknown): string
  /** Opens the step that a refusal asks for; false when it asks for none. */
  takeGate(error: unknown, opts?: FinishOptions): boolean
  /** Signs in, or asks for a new password first; gives the text of what went wrong. */
  finish(reply: SignInReply, opts?: FinishOptions): Promise<string | undefined>
}

function welcome(reply: SignInReply, { linked, toast: text }: FinishOptions): void {
  if (linked && reply.phoneLinked === false) toast(t('auth.linkTempPassword'), '🔑', NOTICE_MS)
  else if (linked) toast(t('auth.linkDone'), '✅', NOTICE_MS)
  else if (text) toast(text, '✅', NOTICE_MS)
}

export function createFlowKit(screen: FlowScreen): FlowKit {
  let claimed = false

  const errorText = (error: unknown) =>
    error instanceof AccountsFullError ? t('accounts.full', { n: MAX_ACCOUNTS }) : formErrorText(error)

  return {
    get busy() {
      return claimed
    },
    claim() {
      if (claimed) return false
      claimed = true
      return true
    },
    release() {
      claimed = false
    },
    mounted: screen.isShown,
    errorText,
    takeGate(error, opts = {}) {
      const step = gateStepOf(error)
      if (step) screen.openGate({ step, opts })
      return step !== null
    },
    async finish(reply, opts = {}) {
      if (opts.forgot && maySetPasswordNow(reply)) {
        screen.askNewPassword(reply)
        return
      }
      try {
        await useChat.getState().completeSignIn(reply, opts.password)
      } catch (error) {
        return screen.isShown() ? errorText(error) : undefined
      }
      welcome(reply, opts)
    },
  }
}

/** The one way to run a request of the sign-in screen; while another runs, nothing happens. */
export function useFlowBusy(kit: FlowKit): {
  busy: boolean
  run: (task: () => Promise<void>) => Promise<void>
} {
  const [busy, setBusy] = useState(false)
  async function run(task: () => Promise<void>): Promise<void> {
    if (!kit.claim()) return
    setBusy(true)
    try {
      await task()
    } finally {
      kit.release()
      if (kit.mounted()) setBusy(false)
    }
  }
  return { busy, run }
}

/** Shows what a stage has above its form. */
export function useStageHead(onHead: (head: StageHead) => void, head: StageHead): void {
  const { title, sub, compact, hold } = head
  // Before anything is painted: another head would flash up first.
  useLayoutEffect(() => onHead({ title, sub, compact, hold }), [onHead, title, sub, compact, hold])
}

/** The way out of a stage, by its button and by the back key; closed while a request runs. */
export function useStageExit(kit: FlowKit, exit: () => void): () => void {
  const leave = useLatest(() => {
    if (!kit.busy) exit()
    return true
  })
  useEffect(() => backKey.listen(leave), [leave])
  return leave
}
