/** Lets a field of several lines be as high as its text. */
export const growingField: object = { fieldSizing: 'content' }
