import type { AndroidRelease } from '@/core/protocol'

/** How this service is set up; tests change it while it runs. */
export interface Options {
  /** A newer version of the app that is on offer. */
  release: AndroidRelease | null
  /** The mobile number is the first door, and codes go out by SMS. */
  sms: boolean
  email: boolean
  phoneSignupRequired: boolean
  signup: { limit: number; remaining: number; invitesOnly: boolean } | null
  contacts: boolean
  gifs: boolean
  twoFactor: boolean
  shop: boolean
  /** People may enter the worlds of their servers and chats. */
  world: boolean
  /** Always taken besides the code that was sent. The service listens on this machine only. */
  demoCode: string | null
  codeWaitS: number
  /** How old new tokens claim to be; null leaves their time out. */
  tokenAgeMs: number | null
  /** A renewed token goes on until the new one is used; else it ends at once. */
  keepsFormerToken: boolean
  wrongPasswordsAllowed: number
  /** Which engine holds the calls; each change has a higher `g`. */
  callNode: { on: 'relay' | 'lk'; g: number }
}

export function defaultOptions(): Options {
  return {
    release: null,
    sms: false,
    email: false,
    phoneSignupRequired: false,
    signup: null,
    contacts: true,
    gifs: true,
    twoFactor: true,
    shop: true,
    world: true,
    demoCode: '123456',
    codeWaitS: 60,
    tokenAgeMs: 0,
    keepsFormerToken: true,
    wrongPasswordsAllowed: 10,
    callNode: { on: 'relay', g: 0 },
  }
}
