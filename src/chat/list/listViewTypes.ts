import type { LegendListRef, MaintainScrollAtEndOnOptions } from '@legendapp/list/react-native'
import type { Ref } from 'react'
import type { Message } from '@/messaging/messages/records'

export interface ListViewProps {
  ref: Ref<LegendListRef>
  data: readonly Message[]
  /** Rows glide to new places; else they take them at once. */
  glides: boolean
  /** With what a list that stands at its end stays there. */
  follows: MaintainScrollAtEndOnOptions
}
