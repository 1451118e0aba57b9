/**
 * Spells an amount in formal Chinese numerals: each digit is paired with the unit of its place,
 * and patterns then remove the zeros that aren't read.
 */
const scripts = {
  simplified: {
    digits: '零壹贰叁肆伍陆柒捌玖',
    units: '仟佰拾亿仟佰拾万仟佰拾元角分',
    tooLong: '大写转换最多支持12位数的金额',
  },
  traditional: {
    digits: '零壹貳叁肆伍陸柒捌玖',
    units: '仟佰拾億仟佰拾萬仟佰拾元角分',
    tooLong: '大寫轉換最多支持12位數的金額',
  },
}

/** An amount in the numerals that can't be altered on paper: "12.5" is 壹拾贰元伍角整. */
export function toChineseCapitalAmount(amount: string, script: keyof typeof scripts = 'simplified') {
  const { digits, units, tooLong } = scripts[script]
  const [, sign, whole = '', fraction = ''] = /^(-?)(\d*)(?:\.(\d*))?$/.exec(amount) ?? []
  if (sign === undefined) return ''
  if (whole.length > 12) return tooLong

  const figures = whole + fraction.slice(0, 2).padEnd(2, '0')
  // Units are counted from the right, so the last figure is always 分, however long the amount is.
  const spelled = [...figures].map(
    (figure, index) => digits[Number(figure)]! + units.at(index - figures.length)!,
  )
  return (sign && '负数') + withoutIdleZeros(spelled.join(''))
}

function withoutIdleZeros(text: string) {
  // The order matters. "10" starts as 壹拾零元零角零分; its zeros are merged, then dropped before 元 and
  // with 分, and only then can 整 follow the final 元.
  return text
    .replace(/零[仟佰拾角]/g, '零')
    .replace(/零+/g, '零')
    .replace(/零([万萬亿億元])/g, '$1')
    .replace(/([亿億])[万萬]/g, '$1')
    .replace(/^元零?|零分/g, '')
    .replace(/([元角])$/, '$1整')
}
