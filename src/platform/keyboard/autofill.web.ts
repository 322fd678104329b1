/** Browsers know one hint for old and new names. */
export const NEW_USERNAME_HINT = 'username'
