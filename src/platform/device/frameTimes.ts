/** Only in browsers can a frame be older than an animation that it is to show. */
export function orderFrameTimes(): void {}
