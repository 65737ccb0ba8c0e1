/*
 * Checks the rules of `Files`: which paths can be written, how folders move, where a bare path is
 * looked up, and how changes reach the device. Each test makes its own `Files`, so none depends on
 * another. The device is played by a `FileStore` over a Map, and opening two `Files` on the same
 * Map stands for two runs of the app.
 */
import { expect, test } from 'vitest'
import { useErrorSink } from '../base/errors'
import { checksum, type FileStore, Files, type StoredFile } from './files'

const bytes = (text: string) => new TextEncoder().encode(text)

const storeOf = (kept: Map<string, StoredFile>): FileStore => ({
  load: async () => [...kept],
  put: async (path, file) => void kept.set(path, file),
  remove: async (path) => void kept.delete(path),
})

// Backslashes count as slashes, and a path with ".." is refused wherever it leads. "/files-temp/a"
// fails because the first folder must be exactly "files". A refused `rename` must also leave its
// source where it was.
test.each([
  '/files/../secret',
  '/files/a/../../secret',
  '/files/a\\..\\..\\secret',
  '/etc/passwd',
  '/files-temp/a',
  '@assets/a',
  'a',
  '',
])('nothing is written at "%s"', (path) => {
  const files = new Files()
  files.writeText('/files/a/b', 'x')
  expect(files.writeText(path, 'x')).toBe(false)
  expect(files.rename('/files/a/b', path)).toBe(false)
  expect(files.exists(path)).toBe(false)
  expect(files.list('/files')).toEqual(['/files/a/b'])
})

test('folders are moved and removed with everything in them', () => {
  const files = new Files()
  files.writeText('/files/new/a/1.json', 'one')
  files.writeText('/files/new/2.json', 'two')
  // Begins with the same letters as the folder "new" but isn't in it, so it must stay when that
  // folder is moved.
  files.writeText('/files/newer', 'else')
  expect(files.rename('/files/new', '/files/old')).toBe(true)
  expect(files.list('/files/old/')).toEqual(['/files/old/2.json', '/files/old/a/1.json'])
  expect(files.exists('/files/new')).toBe(false)
  expect(files.writeText('/files/old', 'a folder')).toBe(false)
  expect(files.writeText('/files/newer/x', 'below a file')).toBe(false)
  files.removeDir('/files/old')
  expect(files.list('/files')).toEqual(['/files/newer'])
  expect(files.exists('/files/old/a')).toBe(false)
})

test('a path without a place is looked up in the search paths, then in the package', () => {
  const files = new Files()
  const path = files.addPackaged('app.manifest', 'packaged')
  files.searchPaths = ['/files/update/']
  // The first two paths name the package directly and skip `searchPaths`. The third tries the
  // update folder first, which is still empty.
  expect([files.readText(path), files.readText('data/app.manifest'), files.readText('app.manifest')]).toEqual(
    Array(3).fill('packaged'),
  )
  files.writeText('/files/update/app.manifest', 'updated')
  expect(files.readText('app.manifest')).toBe('updated')
  expect(files.readText('none')).toBeNull()
})

test('what lists other files is saved after them, and a full device is no secret', async () => {
  const order: string[] = []
  const files = new Files()
  expect(await files.saved()).toBe(false)
  const store = storeOf(new Map())
  await files.open({ ...store, put: async (path) => void order.push(path) })
  // The list is written after each file, but each write moves it to the end of the unsaved files.
  // Saving begins only after this loop, so the list is saved once, behind "b".
  for (const name of ['a', 'b']) {
    files.writeText(`/files/${name}`, name)
    files.writeText('/files/list', name)
  }
  expect([await files.saved(), order]).toEqual([true, ['a', 'b', 'list']])

  // New files are saved even where the old ones can't be read, and take their places.
  const unreadable = {
    ...store,
    load: () => Promise.reject(new Error('lost')),
    put: async () => void order.push('new'),
  }
  // `open` keeps the store although loading fails, so the next write is still saved. `saved` stays
  // false, because the old files are lost.
  await expect(files.open(unreadable)).rejects.toThrow('lost')
  files.writeText('/files/a', 'new')
  expect([await files.saved(), order.at(-1)]).toEqual([false, 'new'])

  useErrorSink(() => {})
  // This time loading succeeds and clears the earlier loss, so the false below can only come from
  // the failed `put`.
  await files.open({ ...store, put: () => Promise.reject(new Error('full')) })
  files.writeText('/files/c', 'c')
  expect(await files.saved()).toBe(false)
})

test('files outlive the run; a damaged one is set aside and reported', async () => {
  const reports: string[] = []
  useErrorSink((error) => reports.push(String(error)))
  // The checksum belongs to the whole text and the bytes to a part of it, as if the file had been
  // cut short while it was saved.
  const kept = new Map([['a/bad.json', { bytes: bytes('{"half":'), sum: checksum(bytes('{"half":1}')) }]])
  const first = new Files()
  await first.open(storeOf(kept))
  expect(reports).toEqual(['Error: stored file "a/bad.json" is damaged'])
  expect(first.readText('/files/a/bad.json')).toBeNull()
  expect(first.readText('/files/damaged/a/bad.json')).toBe('{"half":')
  first.writeText('/files/a/good.json', '{}')
  first.appendBytes('/files/a/good.json', bytes(' '))
  first.remove('/files/damaged/a/bad.json')
  // Without this wait, the second run could open the store before the changes have arrived there.
  await first.saved()

  const second = new Files()
  await second.open(storeOf(kept))
  expect(second.list('/files')).toEqual(['/files/a/good.json'])
  expect(second.readText('/files/a/good.json')).toBe('{} ')
  expect(reports).toHaveLength(1)
})
