/** A browser's window has whatever shape its user gives it. */
export function setRotation(_isFree: boolean): void {}
