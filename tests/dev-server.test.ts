/*
 * Resolves the project's Vite configuration as for serving and puts single paths to Vite's own
 * check, without starting a server, so that the answers follow from what that configuration
 * allows.
 */
import { join } from 'node:path'
import { isFileServingAllowed, resolveConfig } from 'vite'
import { expect, test } from 'vitest'

test("in development the page's server hands out the app, and nothing that the back end keeps", async () => {
  const root = join(import.meta.dirname, '..')
  const config = await resolveConfig({ root }, 'serve')
  const isServed = (file: string) => isFileServingAllowed(config, `/@fs${root}/${file}`)
  expect(['.local/secret', '.local/data.mdb', 'mine/data.mdb-lock', '.git/config'].filter(isServed)).toEqual([])
  expect(isServed('src/main.ts')).toBe(true)
})
