/*
 * Plays hands in a test world and checks when a wild card is used up, when the offer of cards
 * opens instead, and how a start goes on after each choice. A test begins with inHall, walks to a
 * room or table, and then alternates dealt, which reads from the server whether a card went into
 * the hand, with toResult, which plays the hand out and sets the coins for the next start. The
 * world is kept through a whole test, so the card counts and coins expected later depend on the
 * steps before them.
 */
import { expect, test } from 'vitest'
import { ITEM } from '../server/content/items'
import { takeRewards } from './support/buyer'
import { Operator, PAY_BY } from './support/operator'
import { playUntil, ROOM } from './support/seated'
import { tap, tapAtTable } from './support/steps'
import { openWorld, type World } from './support/world'

const WINDOW = 'EightWildsMainComp'
const [BEGINNERS, MATCHED, MIDDLE] = [ROOM.eightWilds, 2180062, 2180063]

const cards = ({ user }: World) => user.itemCount(ITEM.wildCard)
const roomId = ({ app }: World) => app.roomCtrl.roomId

/**
 * Sets both balances at once, so a call that names only the beans also empties the gold.
 */
async function carry(world: World, beans: number, gold = 0): Promise<void> {
  world.user.change({ beans, gold })
  await world.settle()
}

/** Opens the hall for a player who has the wild card that everybody gets, or who has none left. */
async function inHall(beans: number, { hasCard = true } = {}): Promise<World> {
  const world = await openWorld()
  await world.login()
  await world.run(5000)
  // The free card is checked before it may be taken away, so a player without cards is one whose
  // gift has come and gone, not one who still waits for it.
  expect(cards(world)).toBe(1)
  if (!hasCard) world.user.take(ITEM.wildCard)
  await carry(world, beans)
  return world
}

async function toRooms(world: World): Promise<void> {
  await tap(world, 'btn_game_1')
  await world.screen.pick('list_switcher', 2)
  await world.run(1000)
  await tap(world, 'btn_know')
}

/**
 * The list index is the distance of the id from BEGINNERS, which itself gives 0. This holds only
 * while the list shows the rooms in the order of their ids, without gaps.
 */
async function pickRoom(world: World, id: number): Promise<void> {
  await world.screen.pick('list_room_type', id - BEGINNERS)
  await world.run(1000)
}

/** Waits for the deal without pressing anything. Returns whether the server has used a wild card of the player. */
async function dealt(world: World): Promise<boolean> {
  // Looked up again on each poll, since the player may have no table yet when the wait begins.
  const table = () => world.tableOf(world.user.id)
  await world.clock.until(() => !!table()?.current && world.table.hand.length > 20, 60000)
  // The used tools are kept by chair, so the player's chair has to be found first. An empty chair
  // gives undefined and doesn't match.
  const chair = [0, 1, 2, 3].find((each) => table()!.host.seat(each)?.user === world.user)!
  return table()!.current!.usedTools[chair]!.has(ITEM.wildCard)
}

/**
 * The coins are set only after the result is there, so what the hand won or lost has no say in
 * whether the next start is possible.
 */
async function toResult(world: World, beans: number): Promise<void> {
  await playUntil(world, () => world.table.find('btn_Again'))
  await carry(world, beans)
  await world.run(500)
}

test.each([
  ['in a room without matching', BEGINNERS, 15000],
  ['in a room with matching', MATCHED, 25000],
])('%s, each hand uses up a wild card while the player has any, and then he plays without', async (_, room, beans) => {
  const world = await inHall(beans)
  // With the free card this makes two, so the rows below go from 2 to 1, from 1 to 0, and then
  // stay at 0 with no card used.
  world.user.give(ITEM.wildCard, 1)
  await toRooms(world)
  await pickRoom(world, room)
  for (const [isUsed, left] of [
    [true, 1],
    [true, 0],
    [false, 0],
  ]) {
    expect([await dealt(world), cards(world)]).toEqual([isUsed, left])
    await toResult(world, beans)
    // Counting again after the result shows that the end of a hand doesn't take another card.
    expect(cards(world)).toBe(left)
    await tapAtTable(world, 'btn_Again')
  }
  // These hands count for the quests, but their time doesn't.
  expect([218001, 218005].map((id) => world.user.quests.get(id)?.counts)).toEqual([[3], [0]])
  expect(world.server.complaints).toEqual([])
})

test('a wild card is not used up by a search for a table that is given up, nor by a hand of another kind', async () => {
  const world = await inHall(25000)
  const { roomCtrl } = world.app
  await toRooms(world)
  await world.screen.pick('list_room_type', 1)
  // Leaving is tried only once the search has brought the player to the table, or there would be
  // no search to give up.
  await world.clock.until(() => world.place === 'table')
  roomCtrl.exit()
  await world.player.reach('hall')
  await world.enterRoom(ROOM.doubling)
  expect([await dealt(world), cards(world)]).toEqual([false, 1])
})

test('without a wild card every start opens the offer: a card for coins, for a video, a pack, or no card', async () => {
  // A card costs 20000. One leaves 49999 of these coins, three would leave 9999, which is too
  // little to keep, and 99 cost 1980000, more than he has. The purchases below try all three
  // cases.
  const world = await inHall(69999, { hasCard: false })
  const { screen, user, table } = world
  await toRooms(world)
  await tap(world, 'btn_fast_start')
  // Room 0 beside the open window shows that the start was held back before any room was entered.
  expect([screen.shown.at(-1), roomId(world)]).toEqual([WINDOW, 0])
  await tap(world, 'btn_close')
  await pickRoom(world, MATCHED)
  expect([screen.shown.at(-1), roomId(world)]).toEqual([WINDOW, 0])

  // The room's minimum of coins must be left after a purchase.
  await tap(world, 'comp_item_1.btn_todo')
  // 150 is cut to 99, and 99 times 20000 is the 198万 on the button.
  await screen.type('input_txt', '150')
  expect([screen.text('input_txt'), screen.text('btn_buy.txt_price')]).toEqual(['99', '198万'])
  await tap(world, 'btn_buy')
  expect(screen.message).toBe('当前金币不足，是否前往商城购买金币？')
  await tap(world, 'btn_refuse')
  await screen.type('input_txt', '3')
  await tap(world, 'btn_buy')
  expect([screen.toast, screen.message]).toEqual(['游戏中请保留足够的财富！', ''])
  // An empty field counts as one card, but the 1 isn't written while the player may still type.
  for (const start of ['', '0']) {
    await screen.type('input_txt', start)
    expect([screen.text('input_txt'), screen.text('btn_buy.txt_price')]).toEqual([start, '2万'])
    // The 5 is added to what the field shows, as a typing player would do it. Had the empty field
    // been filled with 1, this would give 15 instead of 5.
    await screen.type('input_txt', `${screen.text('input_txt')}5`)
    expect([screen.text('input_txt'), screen.text('btn_buy.txt_price')]).toEqual(['5', '10万'])
  }
  await screen.type('input_txt', '')
  // An empty field counts as one, so one more makes 2.
  await tap(world, 'btn_add')
  expect(screen.text('input_txt')).toBe('2')
  await screen.type('input_txt', '')
  await tap(world, 'btn_buy')
  // Paying alone enters no room. The start that was held back goes on after the rewards are taken.
  expect([cards(world), user.profile.beans, roomId(world)]).toEqual([1, 49999, 0])
  await takeRewards(world)
  expect([await dealt(world), cards(world), screen.shown.includes(WINDOW)]).toEqual([true, 0, false])

  await toResult(world, 70000)
  await tapAtTable(world, 'btn_Again')
  // The result is gone although no hand has begun, so once the offer is closed, the way to the
  // next hand is btn_start and no longer btn_Again.
  expect([screen.shown.at(-1), table.find('btn_Again')]).toEqual([WINDOW, null])
  await tap(world, 'btn_close')
  await tapAtTable(world, 'btn_start')
  expect(screen.shown.at(-1)).toBe(WINDOW)
  await tap(world, 'comp_item_0.btn_todo')
  // This card comes some time after the tap, so the count is awaited before the rewards are taken.
  await world.clock.until(() => cards(world) === 1, 60000)
  await takeRewards(world)
  expect([await dealt(world), cards(world)]).toEqual([true, 0])

  await toResult(world, 70000)
  await tapAtTable(world, 'btn_Again')
  await tap(world, 'comp_item_2.btn_todo')
  expect(await dealt(world)).toBe(false)

  await toResult(world, 70000)
  await tapAtTable(world, 'btn_Again')
  // The gold is given here and not earlier because toResult sets it to 0.
  await carry(world, 70000, 60)
  await tap(world, 'comp_item_1.btn_todo')
  await tap(world, 'btn_buyPkg')
  await tap(world, 'btn_agree')
  await takeRewards(world)
  // The pack brings 100 cards for the 60 gold, and the hand uses one of them at once.
  expect([await dealt(world), cards(world), user.profile.gold]).toEqual([true, 99, 0])

  // A pack that is paid outside the app comes while the player keeps his chair. The start button then uses a card of
  // the pack.
  user.take(ITEM.wildCard, 99)
  const operator = Object.assign(new Operator(world), { payCode: PAY_BY.link })
  operator.followLinks()
  await toResult(world, 70000)
  await tapAtTable(world, 'btn_Again')
  await tap(world, 'comp_item_1.btn_todo', 'btn_buyPkg', 'confirm_pay_btn')
  // This request stands for the payment that arrives from outside while the offer is still open.
  world.server.backend.request({ method: 'POST', url: operator.links[0]! })
  await world.run(2000)
  expect(screen.shown).not.toContain('BuyWildsComp')
  await tap(world, 'btn_close')
  await tapAtTable(world, 'btn_start')
  expect([await dealt(world), cards(world)]).toEqual([true, 99])
  expect(world.server.complaints).toEqual([])
})

test('in a room without matching the start button opens the offer of wild cards too', async () => {
  const world = await inHall(15000, { hasCard: false })
  await world.enterRoom(BEGINNERS)
  await toResult(world, 21000)
  await tapAtTable(world, 'btn_Again')
  await tap(world, 'btn_close')
  world.app.roomCtrl.client!.sendSafeStandUp()
  await world.run(1000)
  await tapAtTable(world, 'btn_start')
  expect(world.screen.shown.at(-1)).toEqual(WINDOW)
})

test('a player is offered a wild card before he moves up into a room of eight wild cards', async () => {
  const world = await inHall(25000, { hasCard: false })
  // The promotion is written into the event object itself, so whatever reads that object
  // afterwards finds it there.
  world.app.mvc.on('GameEnd', (end) => Object.assign(end, { promoteScore: 50000, promoteMode: 63 }))
  await world.enterRoom(ROOM.doubling)
  await toResult(world, 700000)
  await tapAtTable(world, 'btn_Again')
  // The player is still in his old room while the offer is open. Only after the purchase does the
  // deal take place in MIDDLE.
  expect([world.screen.shown.at(-1), roomId(world)]).toEqual([WINDOW, ROOM.doubling])

  await tap(world, 'comp_item_1.btn_todo')
  await tap(world, 'btn_buy')
  await takeRewards(world)
  expect([await dealt(world), roomId(world)]).toEqual([true, MIDDLE])
})

test('the guide to eight wild cards pops up for the rich, and leads to the offer or to a table', async () => {
  // 99999 and 100000 lie on the two sides of the guide's limit: one coin decides whether it may
  // pop up.
  const world = await inHall(99999, { hasCard: false })
  const { screen, app } = world
  const guide = app.ServiceCenter.instance.getService('ActivityService')!.getActivity('EightWildsGuide')!
  expect(guide.checkPopUp('backPlaza')).toBe(false)
  await carry(world, 100000)
  expect(guide.checkPopUp('backPlaza')).toBe(true)
  const follow = async () => {
    guide.triggerPopup('backPlaza')
    await world.run(1000)
    await tap(world, 'btn_toGame')
  }
  await follow()
  // The exact match also shows that the guide has closed and doesn't stay open beside the offer.
  expect(screen.shown.slice(1)).toEqual([WINDOW])
  await tap(world, 'btn_close')
  world.user.give(ITEM.wildCard, 1)
  await follow()
  expect([await dealt(world), cards(world)]).toEqual([true, 0])
})

test('the next player on the device gets a free wild card, and no start of the last player uses it up', async () => {
  const world = await inHall(60000)
  // Looked up on each call, so that the last check reads the activity as it is after the second
  // login.
  const wilds = () => world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity('EightWilds')!
  // No hand follows this check. If a use of a card stayed pending past the logout, pendingConsume
  // would not be 0 for the next player.
  wilds().checkWildCardBeforeStart('')
  await world.logout()
  await world.login({ phone: '13800000002' })
  await world.run(5000)
  expect([cards(world), wilds().getBaseActivityData()?.customData.pendingConsume]).toEqual([1, 0])
})
