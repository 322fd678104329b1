/** Browsers run such changes by themselves. */
export { LightView as TransitionView } from './lightViews'
