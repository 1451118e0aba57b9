let known = { offset: NaN, timeZone: '' }

/** Where the phone is, as its clock has it: "Asia/Hong_Kong". It changes for whoever travels. */
export function findTimeZone(): string {
  // The offset costs nothing. To ask for the name of each date in a long list would hold the list up.
  const offset = new Date().getTimezoneOffset()
  if (known.offset !== offset) known = { offset, timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone }
  return known.timeZone
}
