import { Pressable } from 'react-native'
import { Toggle } from '@/ui/Toggle'
import { Row, type RowProps } from './Row'

interface ToggleRowProps extends Pick<RowProps, 'title' | 'desc' | 'last' | 'disabled'> {
  value: boolean
  onChange: (value: boolean) => void
}

export function ToggleRow({ value, onChange, ...row }: ToggleRowProps) {
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={row.title}
      aria-checked={value}
      disabled={row.disabled}
      onPress={() => onChange(!value)}
    >
      <Row {...row} right={<Toggle on={value} />} />
    </Pressable>
  )
}
