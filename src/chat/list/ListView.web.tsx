import { LegendList, type LegendListProps, type LegendListRef } from '@legendapp/list/react-native'
import type { Message } from '@/messaging/messages/records'
import type { ListViewProps } from './listViewTypes'

type Props = LegendListProps<Message> & ListViewProps

/** `RowGlide` moves the rows, once they stand in their new places. */
export const ListView = ({ glides: _glides, ...rest }: Props) => <LegendList {...rest} maintainScrollAtEnd />

export const distanceFromEnd = (list: LegendListRef): number => list.getState().distanceFromEnd

/** Rows that all change while the list opens may leave it a little before its end. */
export async function catchUp(list: LegendListRef): Promise<void> {
  const { isFollowingEnd, distanceFromEnd } = list.getState()
  if (isFollowingEnd && distanceFromEnd >= 1) await list.scrollToEnd({ animated: false })
}
