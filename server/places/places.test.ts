/*
 * Checks the region names, the search for a region in an address, and the demo's map route. The
 * region tests call the functions directly, while the map test goes through a request to the demo.
 */
import { expect, it } from 'vitest'
import { startDemo } from '../testClient.ts'
import { findRegion, listRegions } from './regions.ts'

const names = (parentCode: string) =>
  listRegions(parentCode).map(({ locale }) => Object.values(locale).join(' '))

it('regions have their names in three languages, down to the district', () => {
  expect(names('0')).toHaveLength(34)
  expect(names('610000')[0]).toBe("西安市 西安市 Xi'an")
  expect(names('440300')).toContain("宝安区 寶安區 Bao'an District")
  expect(names('520000')).toContain(
    '黔东南苗族侗族自治州 黔東南苗族侗族自治州 Qiandongnan Miao and Dong Autonomous Prefecture',
  )
  // The code is made by counting: 81 for Hong Kong, then 02 for the second area in its tree.
  expect(names('810200')).toContain('深水埗区 深水埗區 Sham Shui Po')
  // The only area below this city has the city's own padded code and is left out.
  expect(names('441900')).toEqual([])
})

it.each([
  ['深圳市南山区科技园', '广东省/深圳市/南山区'],
  ['香港九龙旺角联运街', '香港特别行政区/九龙'],
  ['上海黄浦', '上海市/市辖区/黄浦区'],
  ['somewhere', undefined],
])('%s lies in %s', (address, name) => {
  // No match gives null, which the optional access turns into undefined.
  expect(findRegion(address)?.name).toBe(name)
})

it('the map names a position, or says that it doesn’t know it', async () => {
  const { call } = startDemo()
  const ask = async (location: string) =>
    (await call(`GET /v3/geocode/regeo?location=${location}`)).body.regeocode
  expect((await ask('114.1612,22.2826')).formatted_address).toBe('5 Edinburgh Place, Central, Hong Kong')
  expect(await ask('0,0')).toEqual({ formatted_address: [], addressComponent: { township: [] } })
})
