/** What a spreadsheet shows in place of a result. */
export const errors = {
  value: new Error('#VALUE!'),
  div0: new Error('#DIV/0!'),
  num: new Error('#NUM!'),
  name: new Error('#NAME?'),
}
