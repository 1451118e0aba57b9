/** Names of icons and colours end up in class and style attributes of every member's client. */
export const iconForm = /^iconfont if-[\w-]+$/
export const colourForm = /^#[\da-f]{6}$/i
