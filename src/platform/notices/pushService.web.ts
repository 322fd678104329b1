import type { PushService } from './noticeTypes'

/** Nothing reaches a page that is closed. */
export const pushService: PushService | null = null
