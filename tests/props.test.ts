/*
 * Throws and uses props from the player cards at a running table, and checks the bag, the coins
 * and the charm on the server against the screen. `atMyTurn` seats the player and plays on to his
 * turn, `openCard` opens the card of one seat, and `change` alters something on the server's side
 * and waits until the client has caught up. Faults go through `world.trouble`, which stays in
 * force until it is replaced, so a test clears it before it looks at the recovery.
 */
import { expect, test, vi } from 'vitest'
import { opcodes } from '../src/game218/client/global-def'
import { u8, u16 } from '../src/net/core/byte-archive'
import type { UiComponent } from '../src/platform/ui/component'
import type { UiList } from '../src/platform/ui/list'
import { chairAt, roomTable } from './support/private-table'
import { playUntil, sitDown } from './support/seated'
import { openWorld, type World } from './support/world'

/**
 * `cell` is the item's place in the card's list, and `price` is for one piece.
 */
const LIKE = { cell: 0, id: 1011, price: 500 }
const CLEAR_CHARM = { cell: 1, id: 35, price: 50000 }
const CLEAR_SCORE = { cell: 3, id: 7 }

async function atMyTurn(): Promise<World> {
  const world = await openWorld()
  await world.login()
  await sitDown(world)
  await playUntil(world, () => world.table.isMyTurn)
  return world
}

/**
 * `view` is the seat as seen on the screen, with 0 for the player himself. `chairAt` turns it into
 * the chair that the server's table uses.
 */
async function openCard(world: World, view: number): Promise<void> {
  world.table.press(`comp_player${view}.loader_head`)
  await world.run(400)
}

async function change(world: World, act: () => void): Promise<void> {
  act()
  await world.settle()
}

const cellText = ({ screen }: World, cell: number) =>
  (screen.find('list') as UiList).items[cell]?.getChild('txt_item_price')?.text
/**
 * Each flying prop is a component of its own under the same name, so the matches have to be
 * counted.
 */
const inTheAir = ({ screen }: World) => screen.shown.filter((name) => name === 'PropItemFlayComp').length

test('props come out of the bag first, the rest is bought once, and a refused throw spends nothing', async () => {
  const world = await atMyTurn()
  const { screen, user } = world
  // The user in the same seat as the card opened below, so his charm can be read on the server.
  const target = roomTable(world).chairs[chairAt(world, 3)]!.user
  const { beans } = user.profile
  const { charm } = target.profile
  // Left in the bag, coins spent, charm gained by the target.
  const books = () => [user.itemCount(LIKE.id), beans - user.profile.beans, target.profile.charm - charm]

  // The first throw, of ten props, takes all four from the bag. So the second throw must buy its own prop.
  await change(world, () => user.give(LIKE.id, 4))
  await openCard(world, 3)
  expect([screen.text('txt_nick'), cellText(world, LIKE.cell)]).toEqual([target.profile.nickname, '4个'])
  await screen.press('btn_check_10')
  await screen.pick('list', LIKE.cell)
  // Pressing the box again clears it, so the second throw is a single prop. In all 4 come from the
  // bag and 6 + 1 are bought, which makes 11 in the air and 7 * 500 = 3500 coins.
  await screen.press('btn_check_10')
  await screen.pick('list', LIKE.cell)
  await world.run(400)
  expect(inTheAir(world)).toBe(11)
  await world.run(700)
  expect(screen.shown).toContain('PropItemAnimationComp')
  await world.run(2500)
  expect(books()).toEqual([0, 7 * LIKE.price, 11])
  expect([screen.shown.at(-1), screen.text('txt_charm')]).toEqual(['UserInfoComp', String(charm + 11)])

  const least = roomTable(world).rules.minBeans
  // Above the table's minimum there is money for one prop, but ten with four in the bag need six
  // more. The throw is refused as a whole, and the four stay in the bag.
  await change(world, () => user.change({ beans: least + LIKE.price }))
  await change(world, () => user.give(LIKE.id, 4))
  await screen.press('btn_check_10')
  await screen.pick('list', LIKE.cell)
  expect([screen.toast, inTheAir(world)]).toEqual(['请保留足够的财富在游戏中！', 0])
  await world.run(2000)
  expect([user.itemCount(LIKE.id), user.profile.beans]).toEqual([4, least + LIKE.price])
})

test.each([
  ['the answer of the mall', (url: string, toServer: boolean) => url.includes('/mall/mall_item/') && !toServer],
  ['the throw', (url: string, toServer: boolean) => url.includes(':7001') && toServer],
])(
  'a prop that was paid for ends in the bag when %s is lost',
  async (_, isLost) => {
    const world = await atMyTurn()
    const { user } = world
    const { beans } = user.profile
    await openCard(world, 1)
    // Cuts each matching message for 1.5 seconds, so a quick retry fails as well.
    world.trouble = ({ url, toServer }) => (isLost(url, toServer) ? 'cut' : undefined)
    await world.screen.pick('list', LIKE.cell)
    await world.run(1500)
    world.trouble = null
    await world.run(5000)
    // Checked before the round ends, because its result may change the coins too.
    expect(beans - user.profile.beans).toBe(LIKE.price)

    const played = world.tableOf(user.id)!
    // The round is played to its end before the player leaves, for up to an hour of world time.
    // Then the prop must be in the bag, with no voucher left open.
    await world.clock.until(() => !played.isPlaying, 3600000)
    world.app.roomCtrl.exit()
    await world.run(2000)
    expect([user.itemCount(LIKE.id), user.vouchers.size]).toEqual([1, 0])
  },
  120000,
)

test('a prop that is thrown while the lobby is away is not paid for when the lobby is back', async () => {
  const world = await atMyTurn()
  const { user, screen } = world
  const { beans } = user.profile
  await openCard(world, 1)
  const until = world.clock.now() + 9000
  world.trouble = ({ url }) => (url.includes(':6004') && world.clock.now() < until ? 'cut' : undefined)
  // The rule above acts on messages. This ends the connection that is already open.
  world.network.cut('ws://127.0.0.1:6004')
  await screen.pick('list', LIKE.cell)
  await world.clock.until(() => screen.toast !== '', 10000)
  expect(screen.toast).toBe('网络不稳定')
  // Goes well past the nine seconds, so a payment that had been kept for later would show up here.
  await world.run(20000)
  expect(user.profile.beans).toBe(beans)
})

test('props that the mall puts into the bag, without a voucher, are thrown from there', async () => {
  const world = await atMyTurn()
  const { screen, user } = world
  const target = roomTable(world).chairs[chairAt(world, 3)]!.user
  const [{ beans }, { charm }] = [user.profile, target.profile]
  world.trouble = ({ kind, url, data }) => {
    // Returning undefined lets a message pass, and returning bytes replaces it. The goods are put
    // into the bag first, then the reply's voucher field is renamed, so the client finds no
    // voucher and must throw from the bag.
    if (kind !== 'reply' || !url.includes('/mall/mall_item/')) return undefined
    user.cashVouchers()
    return new TextEncoder().encode(new TextDecoder().decode(data).replace('"voucher"', '"other"'))
  }
  await openCard(world, 3)
  await screen.press('btn_check_10')
  await screen.pick('list', LIKE.cell)
  await world.run(3500)
  expect(beans - user.profile.beans).toBe(10 * LIKE.price)
  expect([user.itemCount(LIKE.id), target.profile.charm - charm]).toEqual([0, 10])
})

test('one tap buys the item that clears charm and uses only that; timed items show the time left', async () => {
  const world = await atMyTurn()
  const { screen, user } = world
  // The last argument is the moment of expiry in seconds, not a duration.
  const lasts = (seconds: number) =>
    change(world, () => user.give(5, 1, Math.floor(world.clock.now() / 1000) + seconds))
  await change(world, () => user.change({ beans: 80000 }))
  await openCard(world, 0)
  await screen.pick('list', CLEAR_CHARM.cell)
  expect(screen.toast).toBe('魅力为负时才能使用清负魅力道具哦')

  const asked: string[] = []
  // Notes each address and, thanks to `void`, returns undefined, so the traffic goes on
  // undisturbed.
  world.trouble = ({ url }) => void asked.push(url)
  const { scoreMin } = world.app.roomCtrl
  // One coin short of the price plus the minimum that must stay with the player, so no order may
  // go out.
  await change(world, () => user.change({ charm: -9, beans: CLEAR_CHARM.price + scoreMin - 1 }))
  await screen.pick('list', CLEAR_CHARM.cell)
  expect(asked.filter((url) => url.endsWith('/60384'))).toEqual([])

  await change(world, () => user.change({ beans: 80000 }))
  world.trouble = ({ url }) => (url.includes(':6004') ? 600 : undefined)
  // Another item reaches the bag while the purchase is under way. It must still be there
  // afterwards, and the second pick must not buy again: 80000 - 50000 = 30000.
  user.give(CLEAR_SCORE.id, 1)
  await screen.pick('list', CLEAR_CHARM.cell)
  await screen.pick('list', CLEAR_CHARM.cell)
  await world.run(2000)
  world.trouble = null
  expect([user.profile.beans, screen.text('txt_charm')]).toEqual([80000 - CLEAR_CHARM.price, '0'])
  expect([CLEAR_CHARM, CLEAR_SCORE].map(({ id }) => user.itemCount(id))).toEqual([0, 1])

  // The odd 30 seconds leave room for the time that passes before the check. 2430 s is 40.5
  // minutes and shows 40, and 93930 s is 26 hours and 5.5 minutes.
  for (const [seconds, text] of [
    [2430, '剩余40分'],
    [93930, '26时5分'],
  ] as const) {
    await lasts(seconds)
    expect(cellText(world, 2)).toBe(text)
  }
  // An item without a time limit may come with an expiry in the past, which means nothing.
  await change(world, () => user.give(CLEAR_SCORE.id, 1, 1000))
  // One from the purchase step above and one from the line before.
  expect(cellText(world, CLEAR_SCORE.cell)).toBe('2个')

  world.app.driver.press(screen.top)
  await playUntil(world, () => world.table.ends.length)
  expect(user.record.score).toBe(world.table.ends[0]!.isWin ? 20 : -5)
})

test('phrases are shown and heard, but not those of a silenced player', async () => {
  const world = await atMyTurn()
  const { screen } = world
  const { GameSoundManager } = await import('../src/game218/table/sound/game-sound-manager')
  // The spy records the calls and still lets the real method run.
  const voice = vi.spyOn(GameSoundManager.instance, 'playChatVoice')
  // Sent by the server's table in the name of the player at view 1: his chair in two bytes, then
  // the code in one.
  const says = (code: number) =>
    change(world, () => roomTable(world).sendAll(opcodes.SUB_S_SHORT_MSG, u16(chairAt(world, 1)), u8(code)))

  await screen.press('btn_chat')
  await world.run(400)
  await screen.pick('list_text', 2)
  await world.settle()
  expect(screen.text('label_chat_text_0.title')).toBe('这把靠你了')
  await says(110)
  expect(screen.text('label_chat_text_1.title')).toBe('不要急，稳一点，我们能赢！')
  await says(80)
  expect((screen.find('label_chat_emoji_1') as UiComponent).icon).toBe('ui://gMain/emoji_6')
  await says(114)
  await world.run(1100)
  expect(screen.shown).not.toContain('InteractionInfoComp')

  await openCard(world, 1)
  await screen.press('btn_silence')
  await says(101)
  // Row 2 of the list is phrase 3, and code 110 is phrase 10. Codes 80 and 114 add no voice, and
  // neither does 101, which comes after the player has been silenced.
  expect(voice.mock.calls.map(([phrase]) => phrase)).toEqual([3, 10])
})
