import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { colors } from '@/ui/theme'
import { PinsSheet } from './PinsSheet'

interface ChannelPinsButtonProps {
  serverId: number
  channelId: number
}

/** For the header of a channel. */
export function ChannelPinsButton({ serverId, channelId }: ChannelPinsButtonProps) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <PressScale
        scaleTo={0.9}
        hitSlop={6}
        accessibilityRole="button"
        accessibilityLabel={t('pins.title')}
        aria-expanded={open}
        onPress={() => setOpen(true)}
        style={styles.button}
      >
        <Icon name="pin" size={19} color={open ? colors.accent : colors.textSecondary} />
      </PressScale>
      <PinsSheet visible={open} serverId={serverId} channelId={channelId} onClose={() => setOpen(false)} />
    </>
  )
}

const styles = StyleSheet.create({
  button: { width: 38, height: 38, alignItems: 'center', justifyContent: 'center' },
})
