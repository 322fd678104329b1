import type { ChannelType } from '@/core/protocol'
import { Icon } from '@/ui/Icon'
import type { IconProps } from '@/ui/iconPaths'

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
