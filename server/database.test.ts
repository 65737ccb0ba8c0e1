/*
 * Checks that what the back end keeps in memory is in the file after a save and comes back when a
 * new `Database` opens that file. One test changes parts of a row without calling `set` again, so
 * the watching of values has to note the change. The other runs a whole back end twice on one
 * file.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { HandClock } from '../src/platform/base/hand-clock'
import { seeded } from '../src/platform/base/random'
import { Backend } from './backend'
import { Database } from './database'
import { unwatched } from './watched'

function newFile(): string {
  const folder = mkdtempSync(join(tmpdir(), 'database-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  return join(folder, 'data.mdb')
}

const newRow = () => ({
  record: { a: 1 } as Record<string, number>,
  list: [{ n: 1 }, { n: 2 }],
  map: new Map([[1, { n: 1 }]]),
  set: new Set([1]),
  file: { bytes: Uint8Array.of(1) },
})

type Row = ReturnType<typeof newRow>

// Each change runs twice, on the saved row and on a fresh one that gives the expected result, so
// it must do the same to both.
test.each<[string, (row: Row) => unknown]>([
  ['a new field', ({ record }) => Object.assign(record, { b: 2 })],
  ['a deleted field', ({ record }) => delete record.a],
  ['a list', ({ list }) => list.pop()],
  ['a list made of an old one', ({ record, list }) => Object.assign(record, { b: list.filter(({ n }) => n > 1) })],
  ['a map', ({ map }) => map.delete(1)],
  ['a set', ({ set }) => set.add(2)],
  ['what a map gives', ({ map }) => map.get(1)!.n++],
  ['what a map lists', ({ map }) => [...map].map(([, each]) => each.n++)],
  ['what a map visits', ({ map }) => map.forEach((each) => void each.n++)],
  ['bytes', ({ file }) => file.bytes.fill(2)],
])('a change is kept without a word to the database: %s', async (_, change) => {
  const file = newFile()
  const database = new Database(file)
  // The row's parts are taken before a save and changed after it, as a line or a time-out does.
  const parts = { ...database.shelves<number, Row>('rows').set(1, newRow()).get(1)! }
  // This save clears the note that `set` made. Without it the row would be written anyway, and the
  // test would pass even if the change went unnoticed.
  database.save()
  change(parts)
  database.save()
  await database.close()

  const expected = newRow()
  change(expected)
  const next = new Database(file)
  expect(unwatched(next.shelves('rows').get(1))).toEqual(expected)
  await next.close()
})

test('the next start finds what the last one left, and gives old accounts what has come since', async () => {
  const file = newFile()
  const run = async (work: (backend: Backend, save: () => void) => void) => {
    const database = new Database(file)
    const backend = new Backend({
      clock: new HandClock(),
      random: seeded(1),
      log: console.error,
      deliver: () => {},
      secret: '',
      host: '',
      ports: { http: 1, lobby: 2, room: 3 },
      shelves: database.shelves,
    })
    work(backend, () => database.save())
    database.save()
    await database.close()
  }
  let id = 0
  const tokens: string[] = []

  await run(({ accounts, recordings }, save) => {
    const account = accounts.create({}, '13800000001')
    const { user, goods } = account
    id = user.id
    tokens.push(accounts.login(account).oauth_token)
    for (let i = 0; i < 205; i++) {
      const players = [{ userId: id, score: i, rank: 1 }]
      recordings.add({ key: `k${i}`, gameId: 218, roomId: 1, end: 0, players, bytes: Uint8Array.of(i, 7) })
      // Ten recordings reach the file here, so the later ones must be saved on top of a state that
      // is already there.
      if (i === 9) save()
    }
    accounts.expireTokens(id)
    tokens.push(accounts.login(account).oauth_token)
    save()
    user.played(1)
    goods.signins.set(5, { start: 0, days: [true], last: 0, taken: new Set([51]) })
    // Makes the account look like one saved before these two fields and the quest existed. The
    // next run must fill in `[]`, 0 and a new quest.
    Reflect.deleteProperty(goods, 'reliefs')
    Reflect.deleteProperty(user.record, 'flee')
    user.quests.delete(218002)
  })

  await run(({ accounts, recordings }) => {
    // The first token was expired before the second was made, so only the second still passes.
    expect(tokens.map((token) => accounts.check(id, token)?.id)).toEqual([undefined, id])
    const { user, goods } = accounts.ofPhone('13800000001')[0]!
    expect([goods.signins.get(5)?.taken, goods.mails.length]).toEqual([new Set([51]), 1])
    expect([goods.reliefs, user.record.flee]).toEqual([[], 0])
    user.played(1)
    // 218001 counts one hand in each run, which makes 2. 218002 was removed after the first, so it
    // starts again and has 1.
    expect([218001, 218002].map((quest) => user.quests.get(quest)?.counts)).toEqual([[2], [1]])
    expect(goods.savings.get(65008)).toBe(96000)
    expect(accounts.create().user.id).toBe(id + 1)

    // Of 205 recordings the newest 200 are listed, newest first: k204 down to k5.
    const keys = recordings.listFor(id, 218).map((hand) => hand.game_round_key)
    expect([keys.length, keys[0], keys.at(-1)]).toEqual([200, 'k204', 'k5'])
    expect([...recordings.fetch(recordings.link('k9')!)!]).toEqual([9, 7])
  })
})
