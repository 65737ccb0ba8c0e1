/** All that a world needs of the test runner. The gallery uses `tools/gallery/fresh-start.ts` in place of this file. */
import { afterEach, expect, vi } from 'vitest'

// The first import of all the app's modules takes long.
vi.setConfig({ testTimeout: 300_000 })

export function forgetModules(): void {
  vi.resetModules()
}

const watched: string[][] = []

/** Makes a test fail that ends with errors in this list. A test that expects an error removes it from the list. */
export function mustStayEmpty(errors: string[]): void {
  watched.push(errors)
}

afterEach(() => {
  const left = watched.flatMap((errors) => errors.splice(0))
  expect(left, 'errors in the app that nobody caught').toEqual([])
})
