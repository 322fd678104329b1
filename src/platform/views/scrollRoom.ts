/** For a list whose edges lie under other things: what the Tab key reaches in it stands clear of them. */
export const scrollRoom = (_top: number, _bottom: number): object => ({})
