/** Only browsers leave it to the page what Space and Enter do. */
export function pressByKeys(): void {}
