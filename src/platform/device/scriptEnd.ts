/**
 * The last line of each script that the build writes. One without it was cut on its way, or is something else. Windows of
 * older builds look for the same.
 */
export const scriptEnd = '\n/*! end */'
