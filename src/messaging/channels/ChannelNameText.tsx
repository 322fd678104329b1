import { memo } from 'react'
import { Text, type StyleProp, type TextStyle } from 'react-native'
import { dirStyle } from '@/i18n/direction'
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
