import { colors } from '@/ui/theme'

/** The grounds of the three ways out of the panel. */
export const actionColors = { camera: '#3d8af7', systemPicker: colors.accentDeep, file: '#e0973a' } as const
