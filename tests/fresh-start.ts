import { vi } from 'vitest'

// The first import of so many modules takes its time.
vi.setConfig({ testTimeout: 300_000 })

/** All that a world needs of the test runner. The gallery puts its own in the place of this file. */
export function forgetModules(): void {
  vi.resetModules()
}
