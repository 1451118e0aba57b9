/*
 * Checks how names are filed using the real dictionary: if it failed to load, the Chinese names
 * would land under "#".
 */
import { expect, test } from 'vitest'
import { groupByLetter } from './letterGroups'

test('names stand under their first letters, Chinese ones by their sound', async () => {
  const names = ['中国', 'zoo', '曾小明', 'Anna', '乍得', '7-Eleven', '']
  expect(await groupByLetter(names, String)).toEqual([
    { letter: '#', items: ['7-Eleven', ''] },
    { letter: 'A', items: ['Anna'] },
    { letter: 'Z', items: ['中国', 'zoo', '曾小明', '乍得'] },
  ])
  // 萬俟 is one family name, read with M, while 萬 alone is read with W.
  const traditional = await groupByLetter(
    ['區小明', '單雄信', '樂嘉', '萬俟卨', '萬梓良', '尉遲恭', '澹臺明'],
    String,
  )
  expect(traditional.map(({ letter, items }) => letter + items)).toEqual([
    'M萬俟卨',
    'O區小明',
    'S單雄信',
    'T澹臺明',
    'W萬梓良',
    'Y樂嘉,尉遲恭',
  ])
  // U is not among the given letters, so "Umar" goes under "#".
  expect(await groupByLetter(['Umar', 'jo'], String, 'JKL')).toEqual([
    { letter: '#', items: ['Umar'] },
    { letter: 'J', items: ['jo'] },
  ])
})
