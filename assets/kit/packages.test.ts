/*
 * Finds the package definitions in the asset folders, registers all of them, and then runs the
 * same checks on each one. Registration comes first, while the tests are being collected, because
 * `urlExists` and `createObject` look packages up by address or name. A package passes if it is
 * named like its file, survives a trip through JSON, has no address that leads nowhere, and lets
 * all its components be built.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { addPackage, createObject, urlExists } from '../../src/platform/ui/factory'
import type { PackageDef } from '../../src/platform/ui/package'

const found = import.meta.glob<PackageDef>(['/assets/*/fui/*.ts', '/assets/activities/act*/act*.ts'], {
  import: 'default',
  eager: true,
})
const assets = join(import.meta.dirname, '..')

/** Addresses in the data that lead nowhere. */
function deadEnds(value: unknown, key = ''): string[] {
  // `key` is the name under which the string was found, so a picture path counts only as a `src`
  // or `url`. Web addresses are left alone.
  if (typeof value === 'string') {
    if (value.startsWith('ui://')) return urlExists(value) ? [] : [value]
    const isPicture = (key === 'src' || key === 'url') && /\.(svg|png|jpg|webp)$/.test(value) && !/^https?:/.test(value)
    return isPicture && !existsSync(join(assets, value)) ? [value] : []
  }
  if (typeof value !== 'object' || value === null) return []
  return Object.entries(value).flatMap(([name, inner]) => deadEnds(inner, name))
}

for (const pack of Object.values(found)) addPackage(pack)

test.each(Object.entries(found))('%s is plain data that builds and leads nowhere amiss', (path, pack) => {
  expect(path.endsWith(`/${pack.name}.ts`)).toBe(true)
  // A function, a Date or a class instance would not come back from JSON equal.
  expect(JSON.parse(JSON.stringify(pack))).toEqual(pack)
  expect(deadEnds(pack)).toEqual([])
  for (const [name, item] of Object.entries(pack.items)) if (item.type === 'component') createObject(pack.name, name)
})

test('no two packages have the same name', () => {
  const names = Object.values(found).map((pack) => pack.name)
  // The set keeps the first of two equal names, so a duplicate makes it shorter than the list.
  expect(names).toEqual([...new Set(names)])
})
