/*
 * Checks that eight taps in less than six seconds open the list of servers, and that storage is
 * cleared only after a choice. Platform, stores and configuration are mocked, and a fake clock
 * sets the time of each tap.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

/**
 * `vi.mock` factories run before ordinary constants exist, so the shared mocks are hoisted too.
 * The default answer -1 stands for no choice.
 */
const { storage, showActionSheet, setSiteUrl } = vi.hoisted(() => ({
  storage: { clear: vi.fn() },
  showActionSheet: vi.fn(async () => -1),
  setSiteUrl: vi.fn(),
}))
vi.mock('@/platform', () => ({ storage, showActionSheet, toast: vi.fn() }))
vi.mock('@/locales', () => ({ t: (key: string) => key }))
vi.mock('@/stores/config', () => ({ useConfigStore: () => ({ $reset() {} }) }))
vi.mock('@/config/siteConfiguration', () => ({ setSiteUrl, loadRuntimeConfig: async () => {} }))
vi.mock('@/config/clientConfig', () => ({
  switchableServers: () => [{ name: 'Test', address: 'https://test.example' }],
}))

const { useServerSwitch } = await import('./serverSwitch')

beforeEach(() => vi.useFakeTimers({ now: 0 }))
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

// Seconds of the taps, then how often the list opens. In the fourth case the tap at 0 is too old,
// but the eight from 6 to 10 count. In the last, opening restarts the count, so seven further taps
// aren't enough.
test.each([
  ['seven quick taps', [0, 0, 0, 0, 0, 0, 0], 0],
  ['the eighth after five seconds', [0, 1, 1, 2, 2, 3, 4, 5.9], 1],
  ['the eighth after six seconds', [0, 1, 1, 2, 2, 3, 4, 6], 0],
  ['slow taps, then a burst', [0, 6, 6, 6, 7, 7, 8, 9, 10], 1],
  ['eight more after it has opened', [...Array(8).fill(0), ...Array(7).fill(1)], 1],
])('%s', (_, seconds, opened) => {
  const tap = useServerSwitch()
  for (const second of seconds) {
    vi.setSystemTime(second * 1000)
    tap()
  }
  expect(showActionSheet).toHaveBeenCalledTimes(opened)
})

test('storage is cleared only when a server was chosen', async () => {
  const tap = useServerSwitch()
  async function tapEightTimes() {
    for (let taps = 0; taps < 8; taps++) tap()
    // Lets the promises behind the list settle before the expectations run.
    await vi.advanceTimersByTimeAsync(0)
  }

  await tapEightTimes()
  expect(storage.clear).not.toHaveBeenCalled()

  showActionSheet.mockResolvedValueOnce(0)
  await tapEightTimes()
  expect(storage.clear).toHaveBeenCalledOnce()
  expect(setSiteUrl).toHaveBeenCalledWith('https://test.example')
})
