import { memo } from 'react'
import Svg, { Path } from 'react-native-svg'
import { bodyOf, ICON_STROKE, type IconProps, iconPaths, isSolid } from './iconPaths'
import { colors } from './theme'

export const Icon = memo(function Icon({
  name,
  size = 24,
  color = colors.textPrimary,
  strokeWidth = ICON_STROKE,
  filled = isSolid(name),
}: IconProps) {
  const path = iconPaths[name]
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
      {filled === 'body' && <Path d={bodyOf(path)} fill={color} />}
      <Path
        d={path}
        stroke={color}
        strokeWidth={strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
        fill={filled === true ? color : 'none'}
      />
    </Svg>
  )
})
