const shortestPassword = 6
/** Blanks around it protect nobody. */
export const isTooShort = (password: string) => password.trim().length < shortestPassword

/** The reason with which the back-end asks for a captcha from now on. */
export const contactAdmin = 'you need to contact the admin!'
