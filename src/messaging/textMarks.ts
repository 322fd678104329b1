export const DIRECTION_MARKS = '\\u202a-\\u202e\\u2066-\\u2069'

/** Control characters and marks of direction, which pasted text brings along. */
export const UNSEEN = new RegExp(`[\\u0000-\\u001f\\u007f\\u200e\\u200f${DIRECTION_MARKS}]`, 'g')
