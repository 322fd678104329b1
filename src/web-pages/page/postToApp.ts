type Host = typeof globalThis & { ReactNativeWebView?: { postMessage(text: string): void } }

/** Tells the app; without one nobody listens. */
export function postToApp(message: { type: string } & Record<string, unknown>): void {
  try {
    ;(globalThis as Host).ReactNativeWebView?.postMessage(JSON.stringify({ tavik: 1, ...message }))
  } catch {
    // The page goes on alone.
  }
}
