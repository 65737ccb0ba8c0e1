/*
 * Runs the back end as a separate process, kills it at chosen moments and checks what its database
 * file holds afterwards. The setup logs the player in once, and the crash tests go on using that
 * id and token after later starts on the same folder. They compare `kept()` from before a start
 * with `kept()` from after the kill, so the process has to be down whenever the file is read. The
 * last test instead leaves the process running, so that its folder and ports are taken.
 */
import { once } from 'node:events'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { opcodes as game } from '../src/game218/client/global-def'
import type { ClientPacket } from '../src/net/core/client-packet'
import { composeMessage, readMessage } from '../src/net/core/packet'
import { SocketDataCrypt } from '../src/net/core/socket-data-crypt'
import { packetOf } from '../src/net/core/wire'
import { gs_opcodes as op } from '../src/net/defs/gs-opcodes'
import { md5Hex } from '../src/platform/io/digest'
import * as api from '../src/sdk/http'
import type { Account } from './accounts'
import { ITEM } from './content/items'
import { Database } from './database'
import { BackendProcess } from './test-process'

vi.setConfig({ testTimeout: 120_000, hookTimeout: 60_000 })

/** Code that the back end loads first: its time-outs pass 200 times as fast, so that a hand takes a second. */
const HASTE = 'const slow = setTimeout; globalThis.setTimeout = (run, ms) => slow(run, ms / 200)'
/**
 * The price here and the fee below have to match what the back end charges, because the expected
 * beans are computed from them.
 */
const WILD_CARD = { mall_item_id: 185531, price: 20000 }
const ROOM = { id: 2180013, fee: 400 }

let backend: BackendProcess
let login: { user_id: number; oauth_token: string }

/**
 * Settles only when the endpoint calls `onReply`. A failed request therefore has to show in the
 * reply's code, not as a rejection.
 */
const ask = <P, R>(endpoint: (params: P, onReply: (reply: R) => void) => unknown, params: P) =>
  new Promise<R>((done) => endpoint(params, done))

/** The player's account as the database file has it. */
async function kept(): Promise<Account> {
  const database = new Database(join(backend.folder, 'data.mdb'))
  const account = database.shelves<number, Account>('accounts').get(login.user_id)!
  // Has to come before the next start, because the back end quits when its database has another
  // user.
  await database.close()
  return account
}

beforeAll(async () => {
  backend = await BackendProcess.create({ NODE_OPTIONS: `--import data:text/javascript,${encodeURIComponent(HASTE)}` })
  await backend.start()
  api.setHost(`127.0.0.1:${backend.ports.HTTP_PORT}`)
  api.setStage('prev')
  api.setAppSecret(readFileSync(join(backend.folder, 'secret'), 'utf8'))
  // Each start makes a new password and prints it, so it is read from the output of this start.
  const [, password] = await backend.hears(/密码 (\w+)/)
  const reply = await ask(api.accountLogin, { body: { username: 'player', password: md5Hex(password!) } })
  login = reply.data as typeof login
  api.setUserId(String(login.user_id))
  api.setToken(login.oauth_token)
  api.setTokenExpireTime(Date.now() + 86400000)
  await backend.kill()
})

afterAll(() => backend.remove())

test('a crash amid purchases keeps each whole or not at all, and every one that was answered', async () => {
  const before = await kept()
  await backend.start()
  let answered = 0
  const buy = async () => {
    const { code } = await ask(api.mallItem, { mall_item_id: WILD_CARD.mall_item_id })
    // Testing for exactly 5 makes a single call kill the process, even if replies already on their
    // way raise the count further.
    if (code === 200 && ++answered === 5) await backend.kill()
  }
  await Promise.all(Array.from({ length: 30 }, buy))

  const { user, goods } = await kept()
  const bought = goods.sales.length - before.goods.sales.length
  expect(answered).toBeGreaterThanOrEqual(5)
  // A purchase is saved before its answer is sent, so the crash can swallow the answer of a saved
  // one. With 5 answered and 7 saved, the beans must have dropped by 140000 and the cards risen by
  // 7.
  expect(bought).toBeGreaterThanOrEqual(answered)
  expect(user.profile.beans).toBe(before.user.profile.beans - bought * WILD_CARD.price)
  expect(user.items.get(ITEM.wildCard)!.count).toBe(before.user.items.get(ITEM.wildCard)!.count + bought)
  expect(readFileSync(join(backend.folder, 'data.mdb')).includes(login.oauth_token)).toBe(false)
})

/** Sits the player down at a table, which plays for him, and kills the back end at the first game message `last`. */
async function playUntil(last: number): Promise<void> {
  await backend.start()
  const line = new WebSocket(`ws://127.0.0.1:${backend.ports.ROOM_PORT}`)
  const crypt = new SocketDataCrypt()
  const send = (main: number, sub: number, ...body: unknown[]) =>
    line.send(composeMessage(packetOf(0, main, sub, body), crypt)!)
  line.on('message', (data: Buffer) => {
    const packet = readMessage(new Uint8Array(data), crypt) as ClientPacket
    const is = (main: number, sub: number) => packet.getMainOpcode() === main && packet.getSubOpcode() === sub
    // Each reply triggers the next step: sitting down, opening the view, reporting ready, then
    // waiting for `last`.
    if (is(op.GR_MDM_USER, op.GR_SUB_R_USER_SITDOWN)) send(op.GR_MDM_FRAME, op.GR_SUB_FRAME_INIT)
    else if (is(op.GR_MDM_FRAME, op.GR_SUB_R_FRAME_INITFINISH)) send(op.GR_MDM_FRAME, op.GR_SUB_FRAME_USERREADY)
    else if (is(op.GR_MDM_GAME, last)) void backend.kill()
  })
  await once(line, 'open')
  send(op.GR_MDM_USER, op.GR_SUB_USER_LOGIN_OAUTH_TOKEN, login.user_id, login.oauth_token, '', '', ROOM.id)
  send(op.GR_MDM_USER, op.GR_SUB_USER_MATCH_TABLE)
  await once(line, 'close')
  // The kill in the message handler isn't awaited. This one is, before the caller opens the
  // database.
  await backend.kill()
}

test.each([
  ['at the deal leaves nothing of the result', game.SUB_S_DIS_CARD, 0],
  ['at the first word of the result keeps all of it', game.SUB_S_GAME_END, 1],
])('a crash %s', async (_, last, hands) => {
  const traces = ({ user: { record, quests, profile }, goods }: Account) => ({
    beans: profile.beans,
    rounds: record.win + record.lost,
    quest: quests.get(195656)!.counts[0]!,
    saved: goods.savings.get(65008)!,
  })
  const before = traces(await kept())
  await playUntil(last)
  const after = traces(await kept())
  // The fee stays paid in both cases. From 10000 beans, a crash at the deal leaves 9600, which
  // gives 0; a settled hand moves the beans off 9600 and raises the savings, which gives 1 twice.
  const isSettled = [after.beans !== before.beans - ROOM.fee, after.saved > before.saved].map(Number)
  expect([after.rounds - before.rounds, after.quest - before.quest, ...isSettled]).toEqual(Array(4).fill(hands))
})

test("a back end that can't start names the setting that stands in its way", async () => {
  await backend.start()
  const damaged = join(backend.folder, 'damaged')
  mkdirSync(damaged)
  writeFileSync(join(damaged, 'data.mdb'), 'no database'.repeat(1000))
  // In turn: a folder in use, a folder with an unreadable database, a file in place of a folder,
  // and a port in use.
  for (const [name, value] of [
    ['DATA_DIR', backend.folder],
    ['DATA_DIR', damaged],
    ['DATA_DIR', join(backend.folder, 'secret')],
    ['LOBBY_PORT', backend.ports.LOBBY_PORT],
  ] as const) {
    const second = await BackendProcess.create({ [name]: value })
    try {
      expect(await second.run()).toBe(1)
      await second.hears(new RegExp(name))
    } finally {
      await second.remove()
    }
  }
})
