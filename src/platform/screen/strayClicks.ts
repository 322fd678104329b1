/** Only browsers click on what has come under a finger since it touched the screen. */
export function dropStrayClicks(): void {}
