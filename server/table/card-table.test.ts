/*
 * Plays hands of the card game at a `TestTable` and compares what the clients have been told with
 * the state of the table. Each test builds its own table, so no state passes between tests. Time
 * moves by `clock.advance`, and `until` brings the table to the wanted moment first, so that the
 * time-outs can be measured from there. Requests then go in as a client would send them, with a
 * chair, a code and the fields of the body.
 */
import { expect, test } from 'vitest'
import { GameShare, opcodes as op } from '../../src/game218/client/global-def'
import { u8, u16 } from '../../src/net/core/byte-archive'
import { boxRules, TestTable } from './test-table'
import { tools } from './tools'

const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0)

// The tens of `roomMode` choose the variant: 61 gives 6, `BaHongTao`, and 31 gives 3, `BuXiPai`. A
// private table takes its mode from `gameMode` instead. Its 9 hands keep the three hands played
// here within one set.
test.each([
  ['classic', {}],
  ['eight wild cards', { roomMode: 61 }],
  ['not shuffled', { roomMode: 31 }],
  ['doubling', { doubling: true }],
  ['partners by open cards', { box: boxRules({ gameMode: 1, hands: 9 }) }],
])('%s: who comes back at any moment knows all that the others know', (_, rules) => {
  const host = new TestTable(7, rules)
  for (let hand = 1; hand <= 3; hand++) {
    host.playHand(() => {
      for (const client of host.clients) expect(host.newcomer(client.chair).view).toEqual(client.view)
    })
    expect(sum(host.clients[0]!.scores)).toBe(0)
    expect(host.recordings[hand - 1]!.messages.at(-1)!.sub).toBe(op.SUB_S_GAME_END)
  }
  // Coins may only change hands: four players with 1000000 each must still have 4000000 together.
  const beans = sum(host.users.map((user) => user.profile.beans))
  expect(beans).toBe(4000000)
})

test('a private set ends after its hands, and the next one starts from nothing', () => {
  const host = new TestTable(3, { box: boxRules() })
  const [client] = host.clients
  host.playHand()
  expect([client!.isSetOver, host.table.round]).toEqual([false, 1])
  host.playHand()
  // The round is 0 and not 2, because the table replaces its finished set as soon as the second
  // hand ends.
  expect([client!.isSetOver, host.table.round]).toEqual([true, 0])
  // The client still holds the totals of the finished set. Their absolute values are added,
  // because gains and losses would cancel out.
  expect(sum(client!.totals.map(Math.abs))).toBeGreaterThan(0)
  expect(host.users.map((user) => user.profile.beans)).toEqual([1000000, 1000000, 1000000, 1000000])
  host.begin()
  expect([client!.levels, host.table.round, host.table.set.totals]).toEqual([[2, 2], 1, [0, 0, 0, 0]])
  // Breaks off a running hand: the clients get a result, and the round stops without reaching its
  // normal end.
  host.table.dissolve()
  expect([host.table.isPlaying, client!.scene]).toEqual([false, GameShare.GAME_SCENE_FREE])
})

test('the table plays for who lets his time run out, until he wants to play again', () => {
  const host = new TestTable(5, {}, [0])
  const client = host.clients[0]!
  const isOn = () => client.now.isAuto[0]
  const isHisTurn = () => client.scene === GameShare.GAME_SCENE_OUT_CARD && client.now.turn === 0
  host.begin()
  host.until(isHisTurn)
  host.clock.advance(15000)
  expect([isHisTurn(), isOn()]).toEqual([true, false])
  host.clock.advance(1000)
  expect(isOn()).toBe(true)
  host.until(() => !isHisTurn())
  host.request(0, op.SUB_C_TUO_GUAN, 0)
  expect(isOn()).toBe(false)
  host.until(isHisTurn)
  // The player gets his full time again. If the table still played for him, his turn would be over
  // by now, as it is within 100 milliseconds after `absent` below.
  host.clock.advance(15000)
  expect(isHisTurn()).toBe(true)
  host.table.absent(0)
  host.clock.advance(100)
  expect(isHisTurn()).toBe(false)
  host.until(() => !host.table.isPlaying)
})

test('without a time limit a private table waits, and wrong requests move nothing', () => {
  const host = new TestTable(2, { box: boxRules() }, [0, 1, 2, 3])
  host.begin()
  host.clock.advance(3600000)
  const client = host.clients[0]!
  expect(client.scene).toBe(GameShare.GAME_SCENE_OUT_CARD)
  const { turn } = client.now
  // Kept as text, because the hand and the list of messages are live objects: compared with
  // themselves, they would be equal even after a change.
  const before = JSON.stringify([host.table.current!.hand, client.heard])
  const out = (...places: number[]) => [u8(1), u8(3), u16(places.length), Uint8Array.from(places)]
  host.request((turn + 1) % 4, op.SUB_C_OUT_CARD, ...out(0))
  // Places count from 0 in a hand of 27 cards, so 27 is just past the end and 26, used below, is
  // the last card.
  host.request(turn, op.SUB_C_OUT_CARD, ...out(27))
  host.request(turn, op.SUB_C_OUT_CARD, ...out(0, 0))
  // Announces 60000 places but carries a single byte.
  host.request(turn, op.SUB_C_OUT_CARD, u8(1), u8(3), u16(60000), u8(0))
  host.request(turn, op.SUB_C_OUT_CARD)
  host.request(turn, op.SUB_C_PASS, false)
  host.request(turn, op.SUB_C_JINGONG, u8(0))
  host.request(turn, op.SUB_C_DOUBLE_TIMES, u16(1))
  host.request(turn, op.SUB_C_USE_TOOL, tools.cardCounter.itemId, u16(1))
  host.request(turn, 99, u8(0))
  expect(JSON.stringify([host.table.current!.hand, client.heard])).toBe(before)
  // A valid request in the same format is accepted, so the earlier ones failed because of their
  // content.
  host.request(turn, op.SUB_C_OUT_CARD, ...out(26))
  expect(client.now.turn).toBe((turn + 1) % 4)
})

test('the super double takes a card, or sends its player to buy one', () => {
  const host = new TestTable(4, { doubling: true }, [0, 1])
  const { itemId } = tools.superDouble
  host.users[0]!.give(itemId)
  host.begin()
  host.until(() => host.clients[0]!.scene === GameShare.GAME_SCENE_DOUBLE_TIMES)
  // Leaves out chairs 2 and 3, whose choices this test doesn't control.
  const choices = () => host.table.current!.doubling.choices.slice(0, 2)
  const superDouble = (chair: number) => host.request(chair, op.SUB_C_DOUBLE_TIMES, u16(2), itemId, u16(1))
  superDouble(0)
  superDouble(1)
  expect([choices(), host.users[0]!.itemCount(itemId)]).toEqual([[2, null], 0])
  expect(host.clients[1]!.heard.at(-1)).toBe(op.SUB_S_USER_NEED_BUY_DOUBLE_TOOl)
  // The choice of chair 1 stays open while he buys the item, so his answer still counts after 10
  // seconds.
  host.clock.advance(10000)
  host.users[1]!.give(itemId)
  host.request(1, op.SUB_C_USER_NEED_BUY_DOUBLE_TOOl, u8(2), u16(1))
  expect(host.clients[0]!.now.choices.slice(0, 2)).toEqual([2, 2])
  expect(host.clients[0]!.scene).not.toBe(GameShare.GAME_SCENE_DOUBLE_TIMES)
})

test('the groups that a player has arranged come back to him while he holds their cards', () => {
  const host = new TestTable(6, {}, [0, 1, 2, 3])
  host.begin()
  const [first = 0, second = 0] = host.clients[0]!.now.hand
  const group = (...cards: number[]) => [u16(cards.length), Uint8Array.from(cards)]
  const back = () => host.newcomer(0).heard.includes(op.SUB_S_SORTED_CARD_TYPES)
  const save = (...lists: unknown[][]) =>
    host.request(0, op.SUB_C_SAVE_SORTED_CARD_TYPES, u8(1), u8(9), u8(lists.length), ...lists.flat())
  save(group(first, second))
  expect(back()).toBe(true)
  // Replaces the saved group with one that no hand can hold: four hands of 27 make 108 cards,
  // which is two decks, so a card exists at most twice.
  save(group(first, first, first))
  expect(back()).toBe(false)
})

test('who holds a wild card and asks for it is dealt one more wild', () => {
  const { itemId, wish } = tools.wildCard
  // Every call uses the same 7 for its table, so that the numbers of wild cards can be compared.
  // The filter counts cards such as 18, which is 16 + 2.
  const deal = (cards: number, asks: number) => {
    const host = new TestTable(7, { roomMode: 61 })
    host.users[0]!.give(itemId, cards)
    host.settings[0]!.set(wish, asks)
    host.begin()
    return [
      host.table.current!.hand.cards[0]!.filter((card) => card % 16 === 2).length,
      host.users[0]!.itemCount(itemId),
    ]
  }
  // Asking without the item gives the usual number. Holding it without asking changes nothing, and
  // asking with two uses up one.
  const [usual] = deal(0, 1)
  expect(deal(1, 0)).toEqual([usual, 1])
  expect(deal(2, 1)).toEqual([usual! + 1, 1])
})
