/** Up to three letters that stand for an organization's name. */
export function lettersOf(name: string): string {
  const characters = Array.from(name)
  if (!/[a-z]/i.test(name))
    return (characters.length === 3 ? characters.slice(1) : characters.slice(0, 2)).join('')
  const initials = name.split(' ').map((word) => Array.from(word)[0] ?? '')
  return Array.from(initials.join('').toUpperCase()).slice(0, 3).join('')
}
