import { memo } from 'react'
import { bodyOf, ICON_STROKE, type IconProps, iconPaths, isSolid } from './iconPaths'
import { colors } from './theme'

/** Plain elements: lists draw hundreds of icons, and the svg package's are many times heavier. */
export const Icon = memo(function Icon({
  name,
  size = 24,
  color = colors.textPrimary,
  strokeWidth = ICON_STROKE,
  filled = isSolid(name),
}: IconProps) {
  const path = iconPaths[name]
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill={filled === true ? color : 'none'}
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
      style={{ display: 'block', flexShrink: 0, pointerEvents: 'none' }}
    >
      {filled === 'body' && <path d={bodyOf(path)} fill={color} />}
      <path d={path} />
    </svg>
  )
})
