import { AnimatedLegendList, type AnimatedLegendListProps } from '@legendapp/list/reanimated'
import { useEffect, useMemo } from 'react'
import {
  type LayoutAnimation,
  type LayoutAnimationsValues,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated'
import type { Message } from '@/messaging/messages/records'
import { rowLayout } from '@/ui/motion/layoutMotion'
import { duration, useReduceMotion } from '@/ui/motion/motion'
import { useSettled } from '@/ui/useSettled'
import type { ListViewProps } from './listViewTypes'

function atOnce(values: LayoutAnimationsValues): LayoutAnimation {
  'worklet'
  const { targetOriginX: originX, targetOriginY: originY, targetWidth: width, targetHeight: height } = values
  return {
    initialValues: { originX, originY, width, height },
    animations: { originY: withTiming(originY, { duration: 0 }) },
  }
}

type Props = AnimatedLegendListProps<Message> & ListViewProps

/** New rows scroll the others up, and rows that change their height let those below them glide. */
export function ListView({ glides, follows, data, ...rest }: Props) {
  const still = useReduceMotion()
  const moves = glides && !still
  // For as long as new rows take to come in; a keyboard, which moves the list as well, must not wait.
  const isNew = useSettled(data, duration.base) !== data
  const mayGlide = useSharedValue(false)
  useEffect(() => mayGlide.set(moves), [moves, mayGlide])
  const isAtEnd = useSharedValue(true)
  const sharedValues = useMemo(() => ({ isAtEnd }), [isAtEnd])
  const layout = useMemo(
    () => (values: LayoutAnimationsValues) => {
      'worklet'
      // At its end a list that gets shorter scrolls back by as much: there its last rows stay where they are.
      const stays = isAtEnd.get() && values.targetOriginY < values.currentOriginY
      return mayGlide.get() && !stays ? rowLayout(values) : atOnce(values)
    },
    [mayGlide, isAtEnd],
  )
  return (
    <AnimatedLegendList
      {...rest}
      data={data}
      sharedValues={sharedValues}
      itemLayoutAnimation={layout}
      maintainScrollAtEnd={{ on: follows, animated: moves && isNew }}
    />
  )
}
