import type { ScrollViewProps } from 'react-native'

type FastListProps = Pick<
  ScrollViewProps,
  | 'scrollEnabled'
  | 'onScrollBeginDrag'
  | 'keyboardDismissMode'
  | 'keyboardShouldPersistTaps'
  | 'overScrollMode'
>

/** What `LegendList` is told of fingers on a phone. */
export const fastListProps = (props: FastListProps): FastListProps => props
