/*
 * Compares the whole string that `placePictures` returns, from relative and complete picture
 * sources to a text without a picture.
 */
import { expect, test, vi } from 'vitest'
import { placePictures } from './descriptionPictures'

vi.mock('@/config/siteConfiguration', () => ({ getRuntimeConfig: () => 'https://main.example' }))

/**
 * `source` brings its own quotes, since the replacement keeps the kind it found.
 */
const placed = (source: string) => `<img src=${source} style="display:block;margin-top:10px;">`

test.each([
  [
    'kept by the server',
    '<IMG alt="" src="files/a.png" width=9>',
    placed('"https://main.example/files/a.png"'),
  ],
  ['from the root', "<img src='/files/a.png'/>", placed("'https://main.example/files/a.png'")],
  ['elsewhere', '<img src="https://other.example/a.png">', placed('"https://other.example/a.png"')],
  ['without a scheme', '<img src="//other.example/a.png">', placed('"//other.example/a.png"')],
  ['in the text itself', '<img src="data:image/png;base64,AA==">', placed('"data:image/png;base64,AA=="')],
  ['no picture', '<p>An img of src="x"</p>', '<p>An img of src="x"</p>'],
])('a picture %s', (_, description, expected) => {
  expect(placePictures(description)).toBe(expected)
})
