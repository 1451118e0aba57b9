const MachineDate = Date

/** A date that has UTC for its own clock: between two of its midnights lie whole days. */
class EvenDate extends MachineDate {
  constructor(...parts: unknown[]) {
    const [moment] = parts
    super(...((parts.length > 1 ? [MachineDate.UTC(...(parts as [number]))] : parts) as [number]))
    // The browser reads texts by the machine's clock.
    if (typeof moment === 'string') this.setTime(Number(this) - super.getTimezoneOffset() * 60_000)
  }

  override getTimezoneOffset() {
    return 0
  }

  /** As a date stands among texts: with its time unless that is midnight. */
  override toString() {
    if (Number.isNaN(this.getTime())) return 'Invalid Date'
    return this.toISOString().slice(0, 19).replace('T', ' ').replace(' 00:00:00', '')
  }
}

for (const unit of ['FullYear', 'Month', 'Date', 'Day', 'Hours', 'Minutes', 'Seconds', 'Milliseconds']) {
  for (const verb of ['get', 'set']) {
    const value: unknown = Reflect.get(MachineDate.prototype, `${verb}UTC${unit}`)
    Object.defineProperty(EvenDate.prototype, verb + unit, { value })
  }
}

/**
 * Calls a function that reckons with the machine's clock, and gives it one without summer time. On most phones some days have
 * 23 or 25 hours, and weeks and workdays would be counted wrongly.
 */
export function callWithEvenDays<Value>(calculate: (...args: Value[]) => Value, args: Value[]): Value {
  const clock = globalThis.Date
  const turn = (value: Value, kind: typeof Date) =>
    value instanceof MachineDate ? (new kind(Number(value)) as Value) : value
  const evenArgs = args.map((value) => turn(value, EvenDate as typeof Date))
  globalThis.Date = EvenDate as typeof Date
  try {
    return turn(calculate(...evenArgs), MachineDate)
  } finally {
    globalThis.Date = clock
  }
}
