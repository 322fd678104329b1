import { useEffect, useRef } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import type { CallParticipant } from '@/core/protocol'
import { scrollRoom } from '@/platform/views/scrollRoom'
import { MotionScope } from '@/ui/motion/Moving'
import { CallLayer } from '../stage/CallLayer'
import type { CallLayerProps } from '../stage/layerProps'
import { layerFrom, layerKey } from '../stage/layoutRules'
import type { CallLayout } from '../stage/stageTypes'

type PassedOn = Omit<
  CallLayerProps,
  'person' | 'isMe' | 'slot' | 'from' | 'columns' | 'corners' | 'pipCorner' | 'focused'
>

interface CallStageProps extends PassedOn {
  people: CallParticipant[]
  myId: number
  layout: CallLayout
  /** Of the layout before. */
  slotsBefore: CallLayout['slots']
  corner: number
  screenH: number
}

export function CallStage({ people, myId, layout, slotsBefore, corner, screenH, ...passed }: CallStageProps) {
  const { mode, slots, contentHeight, small, focus, columns, corners } = layout
  const scroll = useRef<ScrollView>(null)
  useEffect(() => {
    if (mode === 'duo') scroll.current?.scrollTo({ y: 0, animated: false })
  }, [mode])
  return (
    <ScrollView
      ref={scroll}
      scrollEnabled={mode === 'grid' && contentHeight > screenH + 1}
      showsVerticalScrollIndicator={false}
      overScrollMode="never"
      bounces={false}
      style={[StyleSheet.absoluteFill, scrollRoom(passed.insetTop, passed.insetBottom)]}
      contentContainerStyle={{ height: contentHeight }}
    >
      <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
        <MotionScope>
          {people.map((person) => {
            const slot = slots[person.userId]
            return (
              slot && (
                <CallLayer
                  {...passed}
                  key={layerKey(person.userId, slot.kind)}
                  person={person}
                  isMe={person.userId === myId}
                  slot={slot}
                  from={layerFrom(slotsBefore[person.userId], slot)}
                  columns={columns}
                  corners={corners}
                  pipCorner={small === null ? -1 : corner}
                  focused={focus === person.userId}
                />
              )
            )
          })}
        </MotionScope>
      </View>
    </ScrollView>
  )
}
