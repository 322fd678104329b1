/** None: browsers know no such actions. */
export const holdAction = (_label: string, _act: () => void) => ({})
