/** A phone's program goes on when its screen is left. */
export function askBeforeLeaving(_isBusy: () => boolean): void {}
