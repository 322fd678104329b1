import Animated from 'react-native-reanimated'

/** A view whose later changes of style run over time, as `transition` of the theme's motions says. */
export const TransitionView = Animated.View
