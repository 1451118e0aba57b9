/** A link code: 4 to 8 plain letters and digits, at least one of each. */
export const linkCodeForm = /^(?=.*[A-Za-z])(?=.*\d)[A-Za-z\d]{4,8}$/
