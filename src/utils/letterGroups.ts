import { groupBy } from 'es-toolkit'

export interface LetterGroup<Item> {
  letter: string
  items: Item[]
}

/**
 * Files items under the first letter of their names, from A to Z, and "#" before them for names without one of the
 * letters. Chinese names go by their sound. Items of one letter keep their order.
 */
export async function groupByLetter<Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string,
  letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ',
): Promise<LetterGroup<Item>[]> {
  const spell = items.some((item) => /\p{Script=Han}/u.test(nameOf(item))) ? await loadSpelling() : String
  const letterOf = (item: Item) => {
    const first = spell(nameOf(item)).charAt(0).toUpperCase()
    return first && letters.includes(first) ? first : '#'
  }
  return Object.entries(groupBy(items, letterOf))
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .map(([letter, filed]) => ({ letter, items: filed }))
}

/** The signs of family names with a sound of their own, such as 萬俟, which the dictionary knows in simplified signs only. */
const familySigns = { 區: '区', 單: '单', 樂: '乐', 萬: '万', 遲: '迟', 臺: '台', 龍: '龙' }

/** The dictionary is large. Without a network, Chinese names stand under "#". */
async function loadSpelling(): Promise<(name: string) => string> {
  try {
    const { addTraditionalDict, pinyin } = await import('pinyin-pro')
    addTraditionalDict(familySigns)
    return (name) =>
      pinyin(name, {
        pattern: 'first',
        toneType: 'none',
        surname: 'head',
        nonZh: 'consecutive',
        traditional: true,
      })
  } catch {
    return String
  }
}
