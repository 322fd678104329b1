import { tellSound } from '@/platform/sound/soundEvents'

let launch: object | null = null

/** What a touched notice asks the app for. */
export function askLaunch(action: {
  action: 'answer' | 'open' | 'chat'
  conversationId: number
  account?: number
}): void {
  launch = action
  tellSound('onLaunchAction', {})
}

/** Gives it once. */
export function takeLaunchAction(): unknown {
  const taken = launch
  launch = null
  return taken
}
