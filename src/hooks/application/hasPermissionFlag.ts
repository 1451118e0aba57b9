/** A right counts as granted only when the server says exactly that. */
export const hasPermissionFlag = (flag: unknown): boolean => flag === true
