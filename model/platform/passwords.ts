export const shortestPassword = 6

/** The reason with which the back-end asks for a captcha from now on. */
export const contactAdmin = 'you need to contact the admin!'
