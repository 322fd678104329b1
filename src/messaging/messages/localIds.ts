let tempIds = 0
let tempNumbers = 0

export function makeTempId(now = Date.now()): string {
  tempIds += 1
  return `m-${now.toString(36)}-${tempIds}`
}

export function nextTempNumber(): number {
  tempNumbers += 1
  return -tempNumbers
}

export function newClientId(random: () => number = Math.random, now = Date.now()): string {
  const word = () =>
    Math.floor(random() * 2 ** 32)
      .toString(16)
      .padStart(8, '0')
  return `c${now.toString(36)}${(word() + word() + word()).slice(0, 20)}`.slice(0, 40)
}
