/** Tells what was changed in a form since it was filled in. Only that is sent: others may have changed the rest meanwhile. */
export function trackChanges<Form extends object>(form: Form) {
  /** What the server is known to have. */
  let known = new Map<string, unknown>()
  return {
    begin: () => void (known = new Map(Object.entries(form))),
    /** After a lost answer nobody knows what the server has, so what was sent once is sent again. */
    take(): Partial<Form> {
      const changes = Object.entries(form).filter(([name, value]) => value !== known.get(name))
      for (const [name] of changes) known.delete(name)
      return Object.fromEntries(changes) as Partial<Form>
    },
  }
}
