import { type ReactNode, useRef } from 'react'
import { View } from 'react-native'
import { absoluteUrl } from '@/core/serverAddress'
import { t } from '@/i18n/text'
import { openMediaFrom } from '@/media/openMediaFrom'
import { openMediaViewer } from '@/media/openMediaViewer'
import { PressScale } from '@/ui/PressScale'

interface ViewablePictureProps {
  uri: string | null | undefined
  size: number
  /** Pressed while there is no picture. */
  onEmpty?: () => void
  label?: string
  children: ReactNode
}

/** A round picture that opens full screen. */
export function ViewablePicture({ uri, size, onEmpty, label, children }: ViewablePictureProps) {
  const box = useRef<View>(null)
  const address = absoluteUrl(uri)
  if (!address && !onEmpty) return children
  const press = () => {
    if (!address) return onEmpty?.()
    void openMediaFrom(box.current, { uri: address, type: 'image' }, openMediaViewer, size / 2)
  }
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={label ?? t('info.viewPicture')}
      onPress={press}
    >
      <View ref={box} collapsable={false} style={{ width: size, height: size }}>
        {children}
      </View>
    </PressScale>
  )
}
