/** Where guests and members of an organization start. */
export const signInAddress = '/pages/auth/login/password/index'
export const homeAddress = '/pages/workbench/home/index'
/** Where signed-in people without an organization find what is their own. */
export const ownAddress = '/pages/settings/home/index'
/** Finds out where a signed-in user starts. */
export const launchAddress = '/pages/launch/index'
