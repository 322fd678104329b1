import { LegendList, type LegendListProps } from '@legendapp/list/react-native'
import type { Message } from '@/messaging/messages/records'
import type { ListViewProps } from './listViewTypes'

type Props = LegendListProps<Message> & ListViewProps

/** `RowGlide` moves the rows, once they stand in their new places. */
export const ListView = ({ glides: _glides, follows, ...rest }: Props) => (
  <LegendList {...rest} maintainScrollAtEnd={{ on: follows }} />
)
