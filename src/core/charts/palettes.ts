/** The colours of a chart, in the order of its series or slices. */
export const chartColorPalettes: Readonly<Record<string, readonly string[]>> = {
  CLASSIC: ['#377BFF', '#4FCEFB', '#935AF6', '#FAD355', '#F76964', '#FFA53D', '#7378FF', '#6FD102'],
  TECHNOLOGY: ['#8432EA', '#FF7FAF', '#FAD06C', '#F8444F', '#4FCEFB', '#39BECC', '#FFA53D', '#08ACDD'],
  BUSINESS: ['#33D2E1', '#4FF1CC', '#EE316B', '#C83FAC', '#C83FAC', '#C83FAC', '#FFA53D', '#FBD783'],
  PLANT: ['#F97350', '#A6C48A', '#C3DD40', '#B7AC9A', '#F375B6', '#FBD783', '#816AD6', '#4FCEFB'],
  NATURE: ['#73D3AE', '#678D58', '#A6C48A', '#F4D35E', '#DD9787', '#4A74A8', '#FF7F51', '#CE4257'],
  MULTICOLOR: ['#335C67', '#FBD1A2', '#E09F3E', '#00B2CA', '#37A3A5', '#CAE9FF', '#5FA8D3', '#BEE9E8'],
  ORANGE_RED: ['#FFA883', '#BACEFD', '#5DC1E0', '#F8B4C1', '#E1A1BA', '#2C92E4', '#FBD783', '#C3DD40'],
  BROWNISH_BLUE: ['#7B378E', '#B18BB8', '#F54DA4', '#4FCEFB', '#FF92A9', '#FFD362', '#E2B39E', '#8E79D9'],
  PINK: ['#FF94AB', '#8FBCE9', '#BBDA9A', '#D3B4AD', '#E19A71', '#E08572', '#FFC12F', '#D557AA'],
  BLUE: ['#2670FF', '#3C7EFF', '#4886FF', '#5C93FF', '#72A2FF', '#87AFFF', '#9DBEFF', '#ABC8FF'],
  GREEN: ['#3AC279', '#4EC886', '#59CB8E', '#6BD19A', '#7FD7A8', '#92DDB4', '#A6E3C2', '#B3E7CB'],
  YELLOW: ['#FF8802', '#FF941B', '#FF9B2A', '#FFA541', '#FFB25B', '#FFBD73', '#FFC98C', '#FFD19D'],
  ORANGE: ['#F54B45', '#F65D57', '#F66762', '#F77873', '#F88A86', '#F99B98', '#FAADAB', '#FBB9B7'],
  PURPLE: ['#3C086C', '#5A179A', '#7B2BBF', '#9D4EDD', '#B666F2', '#C37BFA', '#D194FF', '#E0AAFF'],
  BROWN: ['#603808', '#6F4518', '#8B5E34', '#A47148', '#BC8A5F', '#D4A276', '#E7BC91', '#F3D5B5'],
}

/**
 * Used when the report names no palette, whether the name is undefined or empty. A name that is
 * given must match a key exactly: "BLUE" finds its colours, while "blue" finds nothing and does
 * not fall back to this list. In that case the shared options leave out the colour setting
 * altogether. The order matters, since series and slices take their colours by place and begin
 * again at the front when the list runs out: with these nine, the tenth series looks like the
 * first. The shared options copy the list, so a chart never holds this array itself.
 */
const defaultColors = [
  '#5470c6',
  '#91cc75',
  '#fac858',
  '#ee6666',
  '#73c0de',
  '#3ba272',
  '#fc8452',
  '#9a60b4',
  '#ea7ccc',
]

/** Undefined for an unknown name: the charting library has colours of its own. */
export const getChartColors = (name: string | undefined) => (name ? chartColorPalettes[name] : defaultColors)
