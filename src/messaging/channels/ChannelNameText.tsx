import { memo } from 'react'
import { Text, type StyleProp, type TextStyle } from 'react-native'
import type { ChannelType } from '@/core/protocol'
import { dirStyle } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import type { IconProps } from '@/ui/iconPaths'
import { lineGrowth } from '@/ui/theme'
import { channelNameDir, splitChannelName } from './channelNameRules'

interface NameProps {
  name: string | null | undefined
  style?: StyleProp<TextStyle>
  emojiSize?: number
  numberOfLines?: number
}

export const ChannelNameText = memo(function ChannelNameText({
  name,
  style,
  emojiSize = 18,
  numberOfLines = 1,
}: NameProps) {
  return (
    <Text
      numberOfLines={numberOfLines}
      maxFontSizeMultiplier={numberOfLines === 1 ? lineGrowth : undefined}
      style={[style, dirStyle(channelNameDir(name))]}
    >
      {splitChannelName(name).map((segment, index) =>
        'text' in segment ? (
          segment.text
        ) : (
          <Text key={index} style={{ fontSize: emojiSize }}>
            {segment.emoji}
          </Text>
        ),
      )}
    </Text>
  )
})

const GLYPHS: Record<ChannelType, IconProps> = {
  text: { name: 'hash', strokeWidth: 2.2 },
  voice: { name: 'volume', filled: 'body' },
  announce: { name: 'megaphone', filled: 'body' },
  forum: { name: 'messages' },
}
const LOCK: IconProps = { name: 'lock', filled: 'body' }

interface GlyphProps {
  type: ChannelType
  color: string
  size?: number
  locked?: boolean
}

export function ChannelGlyph({ type, color, size = 20, locked = false }: GlyphProps) {
  return <Icon {...(locked ? LOCK : GLYPHS[type])} size={size} color={color} />
}
