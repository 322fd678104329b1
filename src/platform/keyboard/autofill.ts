/** The hint for a field that takes the username of a new account. */
export const NEW_USERNAME_HINT = 'username-new'
