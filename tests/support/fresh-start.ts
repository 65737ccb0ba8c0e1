/** All that a world needs of the test runner. The gallery puts its own in the place of this file. */
import { afterEach, expect, vi } from 'vitest'

// The first import of so many modules takes its time.
vi.setConfig({ testTimeout: 300_000 })

export function forgetModules(): void {
  vi.resetModules()
}

const watched: string[][] = []

/** A test fails if it leaves anything in this list. One that expects an error takes it out. */
export function mustStayEmpty(errors: string[]): void {
  watched.push(errors)
}

afterEach(() => {
  const left = watched.flatMap((errors) => errors.splice(0))
  expect(left, 'errors in the app that nobody caught').toEqual([])
})
