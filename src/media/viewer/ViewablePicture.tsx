import { type ReactNode, useRef } from 'react'
import { View } from 'react-native'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { openMediaFrom } from '../openMediaFrom'
import { openMediaViewer } from './MediaViewer'

interface ViewablePictureProps {
  /** As the service sent it. */
  uri: string | null | undefined
  /** Of the box around the children, which is taken for a circle. */
  size: number
  /** Takes the tap while there is no picture. */
  onEmpty?: () => void
  /** `info.viewPicture` when left out. */
  label?: string
  children: ReactNode
}

/** A round picture, mostly an avatar, that a tap shows over the whole screen. */
export function ViewablePicture({ uri, size, onEmpty, label, children }: ViewablePictureProps) {
  const box = useRef<View>(null)
  const address = absoluteUrl(uri)
  if (!address && !onEmpty) return children
  const open = () => {
    if (!address) onEmpty?.()
    else void openMediaFrom(box.current, { uri: address, type: 'image' }, openMediaViewer, size / 2)
  }
  return (
    <PressScale
      scaleTo={0.96}
      onPress={open}
      accessibilityRole="button"
      accessibilityLabel={label ?? t('info.viewPicture')}
    >
      <View ref={box} collapsable={false} style={{ width: size, height: size }}>
        {children}
      </View>
    </PressScale>
  )
}
