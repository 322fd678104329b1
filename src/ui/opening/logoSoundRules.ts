import { parseJson, recordOrNull } from '@/core/unknownValues'

export const LOGO_SOUNDS = ['boing', 'kalimba', 'bloop'] as const
type LogoSound = (typeof LOGO_SOUNDS)[number]

const DRAWS_MAX = 8

interface Round {
  round: LogoSound[]
  last: LogoSound | null
}

const isSound = (value: unknown): value is LogoSound => LOGO_SOUNDS.includes(value as LogoSound)

function readRound(text: string | null): Round {
  const { round, last } = recordOrNull(parseJson(text)) ?? {}
  return { round: Array.isArray(round) ? round.filter(isSound) : [], last: isSound(last) ? last : null }
}

function shuffled(random: () => number): LogoSound[] {
  const round = [...LOGO_SOUNDS]
  for (let i = round.length - 1; i > 0; i -= 1) {
    const j = Math.floor(random() * (i + 1))
    const [a, b] = [round[i], round[j]]
    if (a && b) [round[i], round[j]] = [b, a]
  }
  return round
}

/** A new order of all sounds that does not begin with the one heard last. */
function freshRound(last: LogoSound | null, random: () => number): LogoSound[] {
  let round = shuffled(random)
  for (let draws = 1; round[0] === last && draws < DRAWS_MAX; draws += 1) round = shuffled(random)
  return round[0] === last ? [...round.slice(1), ...round.slice(0, 1)] : round
}

/** The sound to play next and the text to store once it has played. */
export function nextLogoSound(
  text: string | null,
  random: () => number,
): { name: LogoSound; commit: string } {
  const stored = readRound(text)
  const round = stored.round.length > 0 ? stored.round : freshRound(stored.last, random)
  const [name = LOGO_SOUNDS[0], ...rest] = round
  return { name, commit: JSON.stringify({ round: rest, last: name }) }
}
