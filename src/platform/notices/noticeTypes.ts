/** How a notice makes itself heard. */
interface NoticeAlert {
  sound: boolean
  vibrate: boolean
  /** The name that the phone's settings show for notices of this kind. */
  channelName: string
}

/** What the phone shows of a call while the app is not in front. With sound it rings until it is taken away. */
export interface IncomingCallNotice extends NoticeAlert {
  conversationId: number
  title: string
  text: string
  /** false for a call that waits behind another one. */
  ring: boolean
  fullScreen: boolean
  answerLabel: string
  declineLabel: string
  /** 0 for the account in front. */
  account: number
}

/** Stands while the user is in a call. */
export interface OngoingCallNotice {
  title: string
  text: string
  hangupLabel: string
  channelName: string
}

export interface MessageNotification extends NoticeAlert {
  conversationId: number
  account: number
  senderName: string
  /** '' when there is none; groupName too. */
  senderAvatar: string
  groupName: string
  text: string
  /** Epoch ms. */
  sentAt: number
  /** What the user is called in their own chats. */
  you: string
}

/** A touched notice, or one of its buttons. */
export interface NoticeTouch {
  action: 'answer' | 'decline' | 'open' | 'chat'
  conversationId: number
  account: number
}

/** Lets the service reach this phone while the app is closed. */
export interface PushService {
  configure(config: object): Promise<{ playServices: boolean; available: boolean }>
  getToken(): Promise<string>
  deleteToken(): Promise<void>
  onNewToken(listener: () => void): void
}
