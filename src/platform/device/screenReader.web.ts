/** Browsers tell no page. */
export const useScreenReader = (): boolean => false
