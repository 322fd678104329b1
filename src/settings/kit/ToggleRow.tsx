import { Toggle } from '@/ui/fields/Toggle'
import { Row, type RowProps } from './Row'

interface ToggleRowProps extends Pick<RowProps, 'title' | 'desc' | 'last' | 'disabled'> {
  value: boolean
  onChange: (value: boolean) => void
}

export const ToggleRow = ({ value, onChange, ...row }: ToggleRowProps) => (
  <Row {...row} checked={value} onPress={() => onChange(!value)} right={<Toggle on={value} />} />
)
