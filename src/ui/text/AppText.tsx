import { Text, type TextProps } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { type Side, textAt } from './textAt'

interface AppTextProps extends TextProps {
  /** Keeps it there in either language, as beside a picture; otherwise it begins where it is read from. */
  side?: Side
}

/** What the app itself says: it runs as its language does, whatever name or number it begins with. */
export const AppText = ({ side, style, ...rest }: AppTextProps) => (
  <Text {...rest} style={[style, side ? textAt(side, langDir()) : dirStyle(langDir())]} />
)
