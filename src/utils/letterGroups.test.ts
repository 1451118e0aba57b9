import { expect, test } from 'vitest'
import { groupByLetter } from './letterGroups'

test('names stand under their first letters, Chinese ones by their sound', async () => {
  const names = ['中国', 'zoo', '曾小明', 'Anna', '乍得', '7-Eleven', '']
  expect(await groupByLetter(names, String)).toEqual([
    { letter: '#', items: ['7-Eleven', ''] },
    { letter: 'A', items: ['Anna'] },
    { letter: 'Z', items: ['中国', 'zoo', '曾小明', '乍得'] },
  ])
  expect(await groupByLetter(['Umar', 'jo'], String, 'JKL')).toEqual([
    { letter: '#', items: ['Umar'] },
    { letter: 'J', items: ['jo'] },
  ])
})
