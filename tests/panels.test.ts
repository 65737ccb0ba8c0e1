/*
 * Checks what the player sees and can do at the card table: sorting and selecting cards, the card
 * counter, doubling, the opening animations and the clock. Hands come in two ways, either staged
 * with fixed cards and plays, or at a table that the client joins and that runs on the world's
 * clock. Several tests compare the screen with what the server keeps of the same hand, such as the
 * choice for doubling at the player's chair. Lost traffic is set through `world.trouble`, and is
 * cleared before the client is to recover.
 */
import { expect, test, vi } from 'vitest'
import { tools } from '../server/table/tools'
import { GameShare, opcodes as op } from '../src/game218/client/global-def'
import { u16 } from '../src/net/core/byte-archive'
import type { UiButton } from '../src/platform/ui/button'
import { Operator } from './support/operator'
import { playUntil, ROOM, sitDown } from './support/seated'
import { StagedHand } from './support/staged-hand'
import { tapAtTable } from './support/steps'
import { openWorld, type World } from './support/world'

const { cardCounter, superDouble } = tools

async function withoutTools(): Promise<World> {
  const world = await openWorld()
  await world.login()
  // Takes away as many as the account holds, so that a tool used in a test must first be bought.
  for (const { itemId } of [cardCounter, superDouble]) world.user.take(itemId, world.user.itemCount(itemId))
  return world
}

const counts = ({ table }: World) => Array.from({ length: 16 }, (_, at) => table.text(`txt_${at}`)).join('')

test('the buttons under the hand sort it and select its straight flushes, and the top bar counts bombs', async () => {
  const world = await withoutTools()
  const { table } = world
  // Six spades in a row, 3 to 8, contain two straight flushes of five, while the lone ♥K gives
  // hearts none. That is why one suit button is enabled below and the other is not.
  const hands = ['♠3 ♠4 ♠5 ♠6 ♠7 ♠8 ♦K ♣K ♥K ♠K ♦9', '♦3 ♦4', '♦5 ♦6', '♦7 ♦8'] as const
  const hand = await StagedHand.begin(world, { hands: [...hands] })
  expect(['txt_red_main_card_value', 'txt_bomb_times', 'txt_mode'].map(table.text)).toEqual([
    '2',
    '1',
    '底分: 10  经典新手场  ',
  ])
  expect(['cbb_heitao', 'cbb_hongtao'].map((suit) => (table.find(suit) as UiButton).enabled)).toEqual([true, false])
  const picks: string[] = []
  for (const _ of [1, 2, 3]) {
    await tapAtTable(world, 'cbb_heitao')
    picks.push(hand.selected)
  }
  // Which of the two runs is proposed first is left open. `toSorted` works on a copy, so the next
  // check can still compare the third pick with the first: after two runs the button starts again.
  expect(picks.slice(0, 2).toSorted()).toEqual(['♠3 ♠4 ♠5 ♠6 ♠7', '♠4 ♠5 ♠6 ♠7 ♠8'])
  expect(picks[2]).toBe(picks[0])

  const loose = hand.hand
  await tapAtTable(world, 'btn_sort')
  expect(table.text('btn_sort')).toBe('恢复')
  await hand.tap('♦9')
  expect(table.text('btn_sort')).toBe('理牌')
  // ♦9 must be put down again before the press. With a card selected the button reads 理牌 and would
  // sort; with none selected it brings back the hand that was noted in `loose`.
  await hand.tap('♦9')
  await tapAtTable(world, 'btn_sort')
  expect([hand.hand, table.text('btn_sort')]).toEqual([loose, '理牌'])
  await tapAtTable(world, 'btn_onekey_sort')
  expect([world.screen.toast, table.text('btn_sort')]).toEqual(['一键理牌成功！', '恢复'])

  hand.announceBomb()
  hand.play(0, '♦K ♣K ♥K ♠K')
  await world.run(600)
  expect([table.text('text_bombtimes'), table.text('txt_bomb_times')]).toEqual(['+1倍', '2'])
  hand.takeOverFor(0)
  await world.run(1600)
  // `false` rather than undefined shows that the sort button is still there, but disabled, after
  // `takeOverFor(0)`.
  expect([table.find('text_bombtimes'), table.find('btn_sort')?.enabled]).toEqual([null, false])
})

test('a card counter is bought once, counts what is played, stays closed when told so and comes back after a reload', async () => {
  const world = await withoutTools()
  const hand = await StagedHand.begin(world, { hands: ['♠A ♠A ♥2 ●R', '♦K ♦K ♦3', '♦A ♣A ♦4', '♦5'], leader: 1 })
  await tapAtTable(world, 'btn_use', 'btn_use')
  expect(world.table.find('btn_buy')).toBeNull()

  // One coin short: the purchase must leave 1000, and with this balance only 999 would remain
  // after the price is paid.
  world.user.change({ beans: 1000 + cardCounter.price - 1 })
  await world.run(400)
  await tapAtTable(world, 'btn_use', 'btn_buy')
  expect(world.screen.toast).toBe('游戏中请保留足够的财富！')

  world.user.change({ beans: 15000 })
  await world.run(400)
  await tapAtTable(world, 'btn_use')
  // The first press is not followed by any waiting, so the second one comes while the purchase is
  // still open. A single price may leave the balance.
  world.table.press('btn_buy')
  await tapAtTable(world, 'btn_buy')
  expect(world.user.profile.beans).toBe(15000 - cardCounter.price)
  // Sixteen slots, one digit each. Aces are in the fourth: 8 in two decks, less the two in his own
  // hand, give 6, and 4 once ♦A ♣A are played. Kings are in the fifth and go from 8 to 6 with ♦K
  // ♦K.
  expect(counts(world)).toBe('1126888888888886')
  expect(world.screen.top?.name).toBe('comp_tip')
  await world.run(5000)
  expect(world.screen.top?.name).not.toBe('comp_tip')

  await tapAtTable(world, 'btn_use')
  // The panel was closed by the tap before this play, so the play must be counted without opening
  // it again.
  hand.play(1, '♦K ♦K')
  await world.run(400)
  expect(world.table.find('card_detail_comp')).toBeNull()
  await tapAtTable(world, 'btn_use')
  hand.play(2, '♦A ♣A')
  await world.run(400)
  expect(counts(world)).toBe('1124688888888886')

  await world.open()
  await world.player.reach('table')
  await world.run(1000)
  expect(counts(world)).toBe('1124688888888886')
  expect(world.screen.top?.name).not.toBe('comp_tip')
})

test('the super double buys one missing card, however often it is pressed, and none for another chair', async () => {
  const world = await withoutTools()
  const { table } = world
  await sitDown(world, ROOM.doubling, 60000)
  await playUntil(world, () => table.find('btn_super_double'))
  const before = world.user.profile.beans
  expect(table.text('txt_price')).toBe('2万')
  const other = u16(table.client!.getChairFromView(1))
  // The message goes to all, but names the chair of another player. This client must neither buy
  // the card nor show a message.
  world.tableOf(world.user.id)!.host.sendAll(op.SUB_S_USER_NEED_BUY_DOUBLE_TOOl, other, superDouble.itemId, true)
  await world.run(1000)
  expect([world.user.profile.beans, world.screen.message]).toEqual([before, ''])
  table.press('btn_super_double')
  table.press('btn_super_double')
  await world.run(1500)
  expect([table.find('btn_super_double'), table.client?.getSelfPlayer()?.chairData.doubleTimesFlag]).toEqual([null, 2])
  expect([before - world.user.profile.beans, world.user.itemCount(superDouble.itemId)]).toEqual([20000, 0])

  // In the next hand the line is lost before the doubling begins.
  await playUntil(world, () => table.find('btn_Again'))
  world.user.change({ beans: 60000 })
  await playUntil(world, () => table.client?.getGameScene() === GameShare.GAME_SCENE_DIS_CARD)
  const { current, pace } = world.tableOf(world.user.id)!
  pace.think = 3000
  // Nothing from the server arrives until its own hand has reached the doubling. The cut
  // afterwards makes the client connect again, and it must learn there that it can still double.
  world.trouble = ({ toServer }) => (toServer ? undefined : 'drop')
  await world.clock.until(() => current?.scene === GameShare.GAME_SCENE_DOUBLE_TIMES)
  world.trouble = null
  world.network.cut()
  await world.clock.until(() => !!table.find('btn_super_double'))
  await world.run(500)
  await tapAtTable(world, 'btn_super_double')
  await world.run(1000)
  expect(table.client?.getSelfPlayer()?.chairData.doubleTimesFlag).toBe(2)
})

test.each([
  ['the answer to the purchase is lost', /\/mall\/mall_item\/\d/, 2, 1],
  ['the server reports a failure, but has sold the card', null, 2, 1],
  ['the lobby is away until the doubling is over', /:6004/, null, 0],
])('a super double counts if its card was bought in time: %s', async (_, lost, doubled, cards) => {
  const world = await withoutTools()
  const { table, user, app } = world
  if (!lost) new Operator(world).fails = (url) => /mall_item\/\d/.test(url)
  await sitDown(world, ROOM.doubling, 60000)
  await playUntil(world, () => table.find('btn_super_double'))
  const { beans } = user.profile
  const { doubling } = world.tableOf(user.id)!.current!
  // Where a card is to be sold, only answers are cut, and the order still reaches the mall. In the
  // last row both directions are cut. Without a pattern this function lets everything pass, and
  // the operator alone causes the failure.
  world.trouble = ({ url, toServer }) => (lost?.test(url) && (cards === 0 || !toServer) ? 'cut' : undefined)
  if (cards === 0) world.network.cut('ws://127.0.0.1:6004')
  await world.run(100)
  const toast = vi.spyOn(app.AppEmbedModule.instance, 'showToast')
  table.press('btn_super_double')
  table.press('btn_super_double')
  await world.run(1000)
  expect(doubling.choices[table.client!.myChairId]).toBe(doubled)
  await world.run(3000)
  expect(toast.mock.calls.flat().includes('超级加倍未成功')).toBe(cards === 0)
  world.trouble = null
  await world.run(10000)
  // Checked ten seconds after the line is back, so that an order sent too late would show here as
  // another 20000.
  expect(beans - user.profile.beans).toBe(cards * 20000)
})

test('a player who can afford no double declines by himself, without being asked', async () => {
  const world = await withoutTools()
  const { table } = world
  await sitDown(world, ROOM.doubling)
  await world.clock.until(() => table.hand.length > 0)
  table.client!.superDoubleCard.minDoubleMoney = 20000
  const choices = () => world.tableOf(world.user.id)!.current!.doubling.choices
  await world.clock.until(() => !!table.find('btn_double'))
  expect(table.find('btn_double')?.enabled).toBe(false)
  await world.run(300)
  // The 0 is read from the server's hand: the client has really sent its refusal and not merely
  // hidden the buttons.
  expect([choices()[table.client!.myChairId], table.find('btn_double')]).toEqual([0, null])
})

test('a player who has chosen to double is not asked again after a lost line', async () => {
  const world = await withoutTools()
  const { table } = world
  await sitDown(world, ROOM.doubling)
  await world.clock.until(() => table.hand.length > 0)
  // The robots never answer, so that the doubling doesn't end.
  Object.assign(world.tableOf(world.user.id)!.pace, { think: 1e9, hesitate: 1e9 })
  await world.clock.until(() => !!table.find('btn_double'))
  await tapAtTable(world, 'btn_double')
  let isBack = false
  world.app.mvc.on('GameInitFrameComplete', () => {
    isBack = true
  })
  world.network.cut()
  // Without this wait, the checks would still see the table from before the cut, where the buttons
  // were gone anyway.
  await world.clock.until(() => isBack)
  expect([table.client?.getGameScene(), table.find('btn_double')]).toEqual([107, null])
  expect([0, 1].map((view) => table.find(`loader_double_${view}`)?.icon)).toEqual([
    'ui://gMain/double_type_1',
    undefined,
  ])
})

test('a level card whose picture never comes is put away all the same, and the top bar shows the levels', async () => {
  const world = await withoutTools()
  const { table } = world
  world.user.change({ beans: 15000 })
  world.app.plazaCtrl.enterRoom(ROOM.plain, 218, '房间列表')
  await world.clock.until(() => !!table.find('img_bg'))
  const reveal = table.find('img_bg')!.parent!
  Object.assign(reveal.getChild('loader_card')!, { url: '' })
  await world.run(3500)
  expect([reveal.isDisposed, table.text('txt_red_main_card_value')]).toEqual([true, '2'])
})

test('the clock at the table turns with the minute', async () => {
  const world = await withoutTools()
  const { clock, table } = world
  await sitDown(world)
  const minute = () => new Date(clock.now()).getMinutes()
  const before = minute()
  // The test begins somewhere within a minute, so it waits for the next turn and then 50 ms for
  // the label. `Number` makes a text such as 07 equal to 7.
  await clock.until(() => minute() !== before)
  await world.run(50)
  expect(Number(table.text('text_time').split(':')[1])).toBe(minute())
})

test('the animation of the eight wild cards gives way to the buttons for doubling', async () => {
  const world = await withoutTools()
  const { table } = world
  world.user.change({ beans: 25000 })
  world.app.plazaCtrl.enterRoom(2180062, 218, '房间列表')
  await world.clock.until(() => !!table.find('comp_card_0'))
  expect(table.find('btn_double')).toBeNull()
  await world.clock.until(() => !!table.find('btn_double'))
  expect(table.find('comp_card_0')).toBeNull()
})

test('a hand of eight wild cards shows how they turn into hearts, and then the levels', async () => {
  const world = await withoutTools()
  const { table } = world
  world.user.change({ beans: 15000 })
  world.app.plazaCtrl.enterRoom(ROOM.eightWilds, 218, '房间列表')
  await world.clock.until(() => !!table.find('comp_card_0'))
  const cards = table.find('label_tip')!.parent!
  // Held from now on, because `find` no longer reaches the window once it is put away, and its
  // disposal has to be checked.
  const holder = cards.parent!
  const suits = () =>
    cards.children.flatMap((card) => (card as UiButton).getController?.('type')?.selectedIndex ?? []).toSorted()
  expect([suits(), table.text('label_tip')]).toEqual([[0, 0, 1, 1, 2, 2, 3, 3], '本局级牌：2'])
  await world.run(700)
  expect([new Set(suits()), table.find('txt_red_main_card_value')]).toEqual([new Set([2]), null])
  await world.run(1500)
  expect([holder.isDisposed, table.text('txt_red_main_card_value')]).toEqual([true, '2'])
})
