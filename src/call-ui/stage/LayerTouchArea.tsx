import { type ReactNode, useRef } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { onRightClick } from '@/ui/rightClick'
import { isLowTile } from './gridRules'
import type { LayerPartProps, LayerPictureProps } from './layerProps'
import { hasMenu, type LayerTouch, takesTouches, tapAction } from './touchRules'

function touchLabel({ person, isMe, focused, onFocus, slot, video }: LayerPartProps) {
  const { frame, size } = video
  const name = isolate(person.name)
  if (!frame)
    return hasMenu({ isMe, ringing: Boolean(person.ringing) }) ? t('call.userOptions', { name }) : undefined
  if (slot.kind === 'tile' && onFocus && !focused) return t('call.showBig', { name })
  return t(size?.screen ? 'call.screenOf' : 'call.videoOf', { name })
}

/** The whole layer takes taps, but for what floats. */
export function LayerTouchArea({ children, ...props }: LayerPictureProps & { children: ReactNode }) {
  const { person, isMe, slot, focused, onFocus, chromeShown, stageOpensVideo, video, fit } = props
  const { userId } = person
  const area = useRef<View>(null)
  const touch: LayerTouch = {
    kind: slot.kind,
    received: video.frame !== undefined,
    ownVideo: video.own,
    isMe,
    ringing: Boolean(person.ringing),
    focused,
    canFocus: onFocus !== undefined,
    chromeShown,
    stageOpensVideo,
  }
  const acts = {
    chrome: props.onStagePress,
    video: () =>
      area.current?.measureInWindow((x, y, w, h) =>
        props.onOpenVideo(userId, { x, y, w, h }, fit === 'cover'),
      ),
    focus: () => onFocus?.(userId),
    unfocus: () => onFocus?.(null),
    menu: () => props.onMenu(userId),
  }
  const press = () => {
    const action = tapAction(touch)
    if (action) acts[action]()
  }
  const isLowFace = isLowTile(slot) && !video.any
  const place = [
    styles.area,
    isLowFace && styles.aboveChips,
    // The button that asks for a shared screen would lie over the face.
    slot.kind === 'tile' && video.offersScreen && styles.aboveButton,
  ]
  // There it takes the face's place.
  const content = isLowFace && video.offersScreen ? null : children
  if (!takesTouches(touch))
    return (
      <View pointerEvents="none" style={place}>
        {content}
      </View>
    )
  const label = touchLabel(props)
  return (
    <Pressable
      ref={area}
      accessibilityRole={label ? 'button' : undefined}
      accessibilityLabel={label}
      onPress={press}
      {...(hasMenu(touch) && { onLongPress: acts.menu, ...onRightClick(acts.menu) })}
      style={place}
    >
      {content}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  // The layer cuts off what stands out of it, as the sign of the focus would.
  area: { flex: 1, alignItems: 'center', justifyContent: 'center', cursor: 'auto', outlineOffset: -5 },
  aboveChips: { paddingBottom: 28 },
  aboveButton: { paddingBottom: 66 },
})
