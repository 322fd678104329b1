/** Only browsers leave it to the page what Space does. */
export function pressBySpace(): void {}
