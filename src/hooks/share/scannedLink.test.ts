// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { readScannedLink } from './scannedLink'

/**
 * The pattern for short form addresses needs the "//" of a scheme before the host, so the rows'
 * paths are tested behind a full site address.
 */
const site = 'https://tavly.example'

// Required parameters come out in the order of the link table, then optional ones:
// source=b&shareId=f1 turns into shareId=f1&source=b. A missing viewId gives undefined, but a
// scan-code address without recordId gives 'invalid'.
it.each([
  [
    '/m/pages/scan-code/redirect?recordId=a&componentId=c&worksheetId=w',
    '/pages/share/public/record/index?shareId=a&recordId=a&componentId=c&worksheetId=w&comeFrom=scanCode',
  ],
  ['/m/pages/scan-code/redirect?componentId=c', 'invalid'],
  ['/form/f1?source=poster%26x', '/pages/share/form/index?shareId=f1&source=poster%26x'],
  ['/form/f1/more', undefined],
  ['/m/pages/share/form/index?shareId=f1', '/pages/share/form/index?shareId=f1'],
  ['/m/pages/share/form/index?source=b&shareId=f1', '/pages/share/form/index?shareId=f1&source=b'],
  [
    '/m/pages/share/view/index?appId=a&worksheetId=w&viewId=v',
    '/pages/share/view/index?appId=a&worksheetId=w&viewId=v',
  ],
  ['/m/pages/share/view/index?appId=a&worksheetId=w', undefined],
  ['/m/pages/share/public/view/index?shareId=s', '/pages/share/public/view/index?shareId=s'],
  [
    '/m/pages/share/record/index?appId=a&worksheetId=w&recordId=r&viewId=v',
    '/pages/share/record/index?appId=a&worksheetId=w&recordId=r&viewId=v',
  ],
  // What a code hides in a value stays in that value.
  [
    '/m/pages/share/public/record/index?shareId=s%26comeFrom%3DscanCode',
    '/pages/share/public/record/index?shareId=s%26comeFrom%3DscanCode',
  ],
  ['/news?page=2', undefined],
])('%s leads to %s', (link, page) => {
  // Compares whole strings, so the order and the escaping of parameters count too.
  expect(readScannedLink(site + link)).toBe(page)
})
