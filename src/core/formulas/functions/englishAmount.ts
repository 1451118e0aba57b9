/**
 * Spells a decimal amount in English capitals. The whole part is cut into groups of three digits,
 * each group is spelled by itself and given its scale, and the cents go through the same steps.
 */
const digits = ['zero', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine']
const teens = [
  ...['ten', 'eleven', 'twelve', 'thirteen', 'fourteen'],
  ...['fifteen', 'sixteen', 'seventeen', 'eighteen', 'nineteen'],
]
const tens = ['', '', 'twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety']
const scales = ['', ' thousand', ' million', ' billion', ' trillion']

/** "1234.5" as it stands on a cheque: ONE THOUSAND,TWO HUNDRED AND THIRTY-FOUR DOLLARS AND FIFTY CENTS ONLY. */
export function toEnglishAmountWords(amount: string) {
  const [, sign, whole = '0', fraction] = /^(-?)(\d*)(?:\.(\d+))?$/.exec(amount) ?? []
  // Five scales of three digits allow 15 digits; longer amounts give "".
  if (sign === undefined || whole.length > scales.length * 3) return ''
  const minus = sign && 'MINUS '
  if (!fraction) return `${minus}${wholeNumberWords(whole)} ONLY`
  return `${minus}${wholeNumberWords(whole)} DOLLARS AND ${wholeNumberWords(fraction.slice(0, 2).padEnd(2, '0'))} CENTS ONLY`
}

function wholeNumberWords(number: string) {
  // Groups are counted from the right: "1234567" gives 1, 234 and 567.
  const groups = number.match(/\d{1,3}(?=(?:\d{3})*$)/g) ?? []
  const words = groups.flatMap((group, index) => {
    const text = threeDigitsToWords(group)
    // A group of zeros is left out with its scale, so 1000019 reads ONE MILLION,NINETEEN.
    return text ? [text + scales[groups.length - 1 - index]] : []
  })
  // Only zeros leave no words at all, hence ZERO.
  return (words.join(',') || digits[0]!).toUpperCase()
}

/** The words of one to three digits; "" for zeros. */
export function threeDigitsToWords(group: string) {
  const [hundred, ten, one] = [...group.padStart(3, '0')].map(Number) as [number, number, number]
  const hundreds = hundred ? `${digits[hundred]} hundred` : ''
  return [hundreds, belowHundred(ten, one)].filter(Boolean).join(' and ')
}

function belowHundred(ten: number, one: number) {
  if (ten === 1) return teens[one]!
  // Empty parts are dropped before joining, so 5 is "five" and 20 is "twenty", without a stray
  // hyphen.
  return [tens[ten], one ? digits[one] : ''].filter(Boolean).join('-')
}
