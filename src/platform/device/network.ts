/** Calls whenever the network has come back. A phone has no word of it without a module of its own. */
export function onNetworkBack(_listener: () => void): void {}
