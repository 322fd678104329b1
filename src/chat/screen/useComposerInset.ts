import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { insetBeyond } from '@/ui/insets'

/** The composer's own space below; the screen's edge only needs what goes beyond it. */
const OWN_SPACE = 10

export const useComposerInset = (): number => insetBeyond(useSafeAreaInsets().bottom, OWN_SPACE)
