let known = { offset: NaN, timeZone: '' }

/** Where the phone is, as its clock has it: "Asia/Hong_Kong". It changes for whoever travels. */
export function findTimeZone(): string {
  // The offset costs nothing. To ask for the name of each date in a long list would hold the list up.
  const offset = new Date().getTimezoneOffset()
  if (known.offset !== offset) known = { offset, timeZone: nameZone(offset) }
  return known.timeZone
}

/** Some Android phones name a zone that no calendar knows: "Etc/Unknown". Their clock still tells the hours. */
function nameZone(offset: number): string {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions()
  try {
    Intl.DateTimeFormat('en', { timeZone })
    return timeZone
  } catch {
    const hours = Math.round(offset / 60)
    return `Etc/GMT${hours < 0 ? '' : '+'}${hours}`
  }
}
