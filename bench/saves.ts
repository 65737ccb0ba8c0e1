/*
 * Measures how long signed requests take together with the save after them, on a database in a
 * temporary folder. `timesWith` builds a back end with the given number of accounts, sends each
 * request 200 times and gives the medians. `savesBench` sets a large number of accounts beside a
 * small one, which shows whether the cost grows with them.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Backend } from '../server/backend'
import { Database } from '../server/database'
import { HandClock } from '../src/platform/base/hand-clock'
import { seeded } from '../src/platform/base/random'
import { HeadersSign } from '../src/sdk/http/sign'
import type { Measurement } from './net'

const SECRET = 'secret'
const RUNS = 200

const requests = [
  ['a purchase', 'POST', '/mall/mall_item/185531'],
  ['a look at the mail', 'GET', '/user/mail'],
] as const

/**
 * For each request the median milliseconds from its arrival until its changes are on the disk. All accounts are logged
 * in.
 */
async function timesWith(accountCount: number): Promise<number[]> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const database = new Database(join(folder, 'data.mdb'))
  try {
    const clock = new HandClock()
    const backend = new Backend({
      clock,
      random: seeded(1),
      log: console.error,
      deliver: () => {},
      secret: SECRET,
      host: '127.0.0.1',
      ports: { http: 1, lobby: 2, room: 3 },
      shelves: database.shelves,
    })
    const players = Array.from({ length: accountCount }, () => {
      const account = backend.accounts.create()
      account.user.add('beans', 1e8)
      return { id: account.user.id, token: backend.accounts.login(account).oauth_token }
    })
    // Saves the new accounts now, so that the first timed save doesn't have to.
    database.save()

    const timeOf = async (method: string, path: string, run: number) => {
      // The players take turns: with 10 accounts each sends a request 20 times, with 1,000 the
      // first 200 send it once.
      const { id, token } = players[run % players.length]!
      const url = `http://127.0.0.1${path}`
      const headers: [string, string][] = [
        ['x-qz-userid', String(id)],
        ['x-qz-token', token],
        ['x-qz-timestamp', String(clock.now())],
        ['x-qz-nonce', method + run],
      ]
      // Signing is the client's work, so it comes before the clock starts.
      const sign = new HeadersSign({ method, url, headers: headers.flat(), data: '' }, SECRET).sign()
      const start = performance.now()
      const { body } = await backend.request({ method, url, headers: [...headers, ['x-qz-sign', sign.toUpperCase()]] })
      database.save()
      const time = performance.now() - start
      // A refused request stops the bench, so that a quick error isn't counted as a quick answer.
      if (JSON.parse(String(body)).code !== 200) throw new Error(`${path}: ${body}`)
      return time
    }
    const medians = []
    for (const [, method, path] of requests) {
      const times = []
      for (let run = 0; run < RUNS; run++) times.push(await timeOf(method, path, run))
      // Index 100 of the 200 sorted times, so `RUNS` has to be even.
      medians.push(times.sort((a, b) => a - b)[RUNS / 2]!)
    }
    return medians
  } finally {
    // The database is closed first, because its file lies in the folder that is removed next.
    await database.close()
    rmSync(folder, { recursive: true })
  }
}

/**
 * Compares saves with 1,000 accounts and with 10. A save writes only what was changed, so a hundred times as many
 * accounts must cost less than five times as much.
 */
export async function savesBench(): Promise<Measurement[]> {
  // Warms the code up.
  await timesWith(10)
  const [few, many] = [await timesWith(10), await timesWith(1000)]
  return requests.map(([name], i) => ({
    name: `saves: ${name} and its save, with 1,000 accounts`,
    ms: many[i]!,
    yardstick: 'with 10 accounts',
    yardstickMs: few[i]!,
  }))
}
