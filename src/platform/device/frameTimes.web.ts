import 'react-native-worklets'

/**
 * The animation library starts by the clock and goes on by the times of the frames. A frame that had to wait
 * for other work is older than what began meanwhile, whose first step would run backwards: a spring flies off.
 */
export function orderFrameTimes(): void {
  let newestStart = 0
  const request = window.requestAnimationFrame.bind(window)
  window.requestAnimationFrame = (callback) => request((time) => callback(Math.max(time, newestStart)))
  Object.assign(globalThis, {
    _getAnimationTimestamp: () => {
      newestStart = performance.now()
      return newestStart
    },
  })
}
