import { CHEEK_L, CHEEK_R, EYE_L, EYE_R, HEAD_D, NOSE_D } from '@/auth/mascot/mascotArt'

// The cat of the sign-in screens, as whole drawings. Its head is symmetric about x 625.

const INK = '#211a38'

const stops = (...list: [offset: number, color: string, opacity?: number][]) =>
  list
    .map(
      ([offset, color, opacity = 1]) =>
        `<stop offset="${offset}" stop-color="${color}" stop-opacity="${opacity}"/>`,
    )
    .join('')

const slanted = (id: string, ...list: Parameters<typeof stops>) =>
  `<linearGradient id="${id}" x1="0" y1="0" x2="1" y2="1">${stops(...list)}</linearGradient>`

const HEAD_COLORS =
  slanted('cf', [0, '#ffffff'], [0.6, '#ece6ff'], [1, '#bba6ff']) +
  `<radialGradient id="blush">${stops([0, '#ff8fbf', 0.55], [1, '#ff8fbf', 0])}</radialGradient>`

const cheek = ({ x, y }: { x: number; y: number }) =>
  `<ellipse cx="${x}" cy="${y}" rx="78" ry="46" fill="url(#blush)"/>`

const head = (tilt: number, eyes: string) =>
  `<g transform="rotate(${-tilt} 625 640)"><path d="${HEAD_D}" fill="url(#cf)"/>` +
  `${cheek(CHEEK_L)}${cheek(CHEEK_R)}<path d="${NOSE_D}" fill="${INK}"/>${eyes}</g>`

const drawing = (viewBox: string, colors: string, ...parts: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="512" height="512" viewBox="${viewBox}">` +
  `<defs>${HEAD_COLORS}${colors}</defs>${parts.join('')}</svg>`

const openEye = ({ x, y }: { x: number; y: number }) =>
  `<circle cx="${x}" cy="${y}" r="80" fill="${INK}"/>` +
  `<circle cx="${x - 25}" cy="${y - 28}" r="24" fill="#ffffff"/>` +
  `<circle cx="${x + 27}" cy="${y + 29}" r="10" fill="#ffffff" fill-opacity="0.7"/>`

/** Shut with laughter. */
const arcEye = ({ x, y }: { x: number; y: number }) =>
  `<path d="M${x - 78} ${y + 38}Q${x} ${y - 92} ${x + 78} ${y + 38}" fill="none" stroke="${INK}" stroke-width="36" stroke-linecap="round"/>`

const LAUGHING_MOUTH =
  `<path d="M538 742Q625 774 712 742Q704 856 625 856Q546 856 538 742Z" fill="${INK}"/>` +
  '<path d="M576 826Q625 786 674 826Q656 856 625 856Q594 856 576 826Z" fill="#ff8fbf"/>'

const PHONE_COLORS =
  slanted('phBody', [0, '#8f7bff'], [1, '#5b3fd9']) +
  slanted('phScr', [0, '#ece6ff'], [0.5, '#d8ccff'], [1, '#b09bfb']) +
  slanted('phBub', [0, '#7ee6b5'], [1, '#27c77d']) +
  slanted('paw', [0, '#ffffff'], [1, '#ddd2ff'])

const paw = (x: number, tilt: number) =>
  `<g transform="translate(${x} 150) rotate(${tilt})">` +
  '<ellipse rx="70" ry="58" fill="url(#paw)" stroke="#cbbcff" stroke-width="7"/>' +
  '<path d="M-20-46L-22-16M20-46L22-16" fill="none" stroke="#cbbcff" stroke-width="9" stroke-linecap="round"/></g>'

const PHONE =
  '<g transform="translate(640 944) rotate(-14) scale(0.94)">' +
  '<rect x="-124" y="-206" width="248" height="420" rx="46" fill="url(#phBody)" stroke="#2f1d86" stroke-width="12"/>' +
  '<rect x="-98" y="-162" width="196" height="346" rx="22" fill="url(#phScr)"/>' +
  `<rect x="-32" y="-189" width="64" height="12" rx="6" fill="${INK}"/>` +
  '<path d="M-38-98H44A34 34 0 0 1 78-64V-4A34 34 0 0 1 44 30H-22L-66 62L-60 20A34 34 0 0 1-72-4V-64A34 34 0 0 1-38-98Z" fill="url(#phBub)"/>' +
  '<path d="M-110-150V120" stroke="#ffffff" stroke-opacity="0.45" stroke-width="8" stroke-linecap="round"/>' +
  `${paw(-132, -22)}${paw(132, 22)}</g>`

/** A star with four points. */
const sparkle = (x: number, y: number, r: number, color: string) => {
  const s = r * 0.16
  return (
    `<path d="M${x} ${y - r}Q${x + s} ${y - s} ${x + r} ${y}Q${x + s} ${y + s} ${x} ${y + r}` +
    `Q${x - s} ${y + s} ${x - r} ${y}Q${x - s} ${y - s} ${x} ${y - r}Z" fill="${color}"/>`
  )
}

export const POSES = {
  phone: drawing('150 196 980 980', PHONE_COLORS, head(4, openEye(EYE_L) + openEye(EYE_R)), PHONE),
  laugh: drawing(
    '150 56 1084 1084',
    '',
    head(8, arcEye(EYE_L) + arcEye(EYE_R) + LAUGHING_MOUTH),
    sparkle(246, 236, 66, '#d9c8ff'),
    sparkle(1082, 300, 88, '#ffd257'),
  ),
} as const
