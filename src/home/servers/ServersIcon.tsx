import Svg, { Path } from 'react-native-svg'

interface ServersIconProps {
  size: number
  color: string
  strokeWidth: number
}

const FRONT =
  'M6.2 6.5H13.3A4.2 4.2 0 0 1 17.5 10.7V17.8A4.2 4.2 0 0 1 13.3 22H6.2A4.2 4.2 0 0 1 2 17.8V10.7A4.2 4.2 0 0 1 6.2 6.5Z'
/** What shows of the square behind it. */
const BEHIND = 'M6.5 2H18A4 4 0 0 1 22 6V17.5'
const HASH = 'M6.5 12.25H13M6.5 16.25H13M8.7 10.15L7.7 18.35M11.8 10.15L10.8 18.35'

export function ServersIcon({ size, color, strokeWidth }: ServersIconProps) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      <Path d={FRONT} />
      <Path d={BEHIND} />
      <Path d={HASH} strokeWidth={strokeWidth * 0.8} />
    </Svg>
  )
}
