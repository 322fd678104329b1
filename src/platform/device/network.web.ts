export function onNetworkBack(listener: () => void): void {
  if (typeof window !== 'undefined') window.addEventListener('online', listener)
}
