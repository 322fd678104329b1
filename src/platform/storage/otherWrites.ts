/** A phone has one window. */
export function onOtherWrite(_name: string, _listener: () => void): void {}
