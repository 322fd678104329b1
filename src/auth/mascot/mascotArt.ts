/** The cat of the sign-in screens and the logo, in drawing units; symmetric about x 625. */
export const EYE_L = { x: 468.1, y: 620.96 }
export const EYE_R = { x: 781.9, y: 620.96 }
export const EYE_RADIUS = 79.79

export const INK = '#1a1530'
export const LIGHT = '#ffffff'
/** Around the head. */
export const GLOW = '#7c4dff'
export const FACE_STOPS = [
  { offset: 0, color: '#ffffff' },
  { offset: 0.6, color: '#ece6ff' },
  { offset: 1, color: '#bba6ff' },
] as const
export const PAW_STOPS = [
  { offset: 0, color: '#f6f2ff' },
  { offset: 1, color: '#c6b3ff' },
] as const

export const HEAD_D =
  'M625 344C677 344 713 342 749 314C771 297 785 283 801 271C825 253 851 257 861 284C875 322 897 392 925 448' +
  'C973 540 1004 660 1004 775C1004 915 897 983 758 983C717 983 677 972 655 944C645 931 637 924 625 924' +
  'C613 924 605 931 595 944C573 972 533 983 492 983C353 983 246 915 246 775C246 660 277 540 325 448' +
  'C353 392 375 322 389 284C399 257 425 253 449 271C465 283 479 297 501 314C537 342 573 344 625 344Z'

export const NOSE_D =
  'M612 655H640C660 655 668 672 655 685L637 702C630 709 620 709 613 702L596 685C584 672 592 655 612 655Z'

const circle = ({ x, y }: { x: number; y: number }, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`

/** The face as one outline, for pictures in a single colour: head, eyes and nose. */
export const CAT_D = [HEAD_D, circle(EYE_L, EYE_RADIUS), circle(EYE_R, EYE_RADIUS), NOSE_D].join('')

const BLUSH = '#ff8fc4'
export const EAR = { color: BLUSH, opacity: 0.5 }
export const EARS_D =
  'M418 298C434 308 450 322 468 336C438 345 412 362 393 388C391 352 396 318 406 302C409 297 413 295 418 298Z' +
  'M832 298C816 308 800 322 782 336C812 345 838 362 857 388C859 352 854 318 844 302C841 297 837 295 832 298Z'

export const CHEEK = { color: BLUSH, opacity: 0.42, rx: 50, ry: 28 }
export const CHEEK_L = { x: 398, y: 744 }
export const CHEEK_R = { x: 852, y: 744 }

export const MOUTH_WIDTH = 11
export const MOUTH_D =
  'M550 735C556 745 567 752 582 752C604 752 625 738 625 706C625 738 646 752 668 752C683 752 694 745 700 735'

export const WHISKER = { color: '#a996f0', width: 9 }
export const WHISKERS_D =
  'M334 694C306 684 262 678 222 680M336 728C306 728 264 734 228 746' +
  'M916 694C944 684 988 678 1028 680M914 728C944 728 986 734 1022 746'

/** The light in an eye, relative to the eye's centre. */
export const GLINTS = [
  { x: -25, y: -28, r: 24, opacity: 1 },
  { x: 27, y: 29, r: 10, opacity: 0.7 },
] as const

export const PAW = {
  shadow: 'rgba(52,30,130,0.22)',
  edge: 'rgba(80,52,190,0.5)',
  toes: 'rgba(80,52,190,0.48)',
} as const
/** A paw's origin lies this far below the eye that it covers. */
export const PAW_DROP = 26
export const PAW_D =
  'M-113 14C-113-30-112-104-70-104C-56-104-44-100-36-92C-28-110-16-121 0-121C16-121 28-110 36-92' +
  'C44-100 56-104 70-104C112-104 114-30 114 14C114 78 66 114 0 114C-66 114-113 78-113 14Z'
export const TOES_D = 'M-36-90L-41-48M36-90L41-48'
