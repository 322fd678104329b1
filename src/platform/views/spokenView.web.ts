/** Nothing: browsers know no such actions, and the row around the view has a name there. */
export const spokenView = (_words: string, _hold: unknown) => ({})
