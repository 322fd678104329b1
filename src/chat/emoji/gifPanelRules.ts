export type PanelCategory = 'emoji' | 'stickers' | 'gifs'

/** The tabs of the emoji panel; the service may offer no GIFs. */
export const panelCategories = (hasGifs: boolean): PanelCategory[] =>
  hasGifs ? ['emoji', 'stickers', 'gifs'] : ['emoji']
