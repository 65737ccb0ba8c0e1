/*
 * Plays through the ways from the hall to a table: the room list, the fast start, jump links and a
 * direct call. Each test opens its own world, sets a purse that decides whether a room takes the
 * player, and then acts through the screen. A refusal shows as a message or toast, an admission as
 * the room id that visit brings back from the table. Purchases, stored answers and rooms under
 * maintenance are set up between the steps, so the order within a test matters.
 */
import { expect, test, vi } from 'vitest'
import { PopupSceneType } from '../src/framework/services/app-content-types'
import type { UiButton } from '../src/platform/ui/button'
import type { UiList } from '../src/platform/ui/list'
import { DAY, shortDate } from '../src/sdk/http/calendar'
import { groupRooms } from './support/room-groups'
import { playUntil, ROOM } from './support/seated'
import { openWorld, type World } from './support/world'

const SHORT_OF_COINS = '您的金币不足，是否马上补充？'

/**
 * The prepare step runs before the login, so what it changes in the world is already there when
 * the player comes in. The purse is set before the room list opens.
 */
async function atRooms(beans: number, wealth = 0, prepare?: (world: World) => void): Promise<World> {
  const world = await openWorld()
  prepare?.(world)
  await world.login()
  await carry(world, beans, wealth)
  await world.screen.press('btn_game_1')
  await world.run(500)
  return world
}

/**
 * Sets both currencies at once: leaving out wealth puts it back to 0 and doesn't keep what the
 * player had.
 */
async function carry(world: World, beans: number, wealth = 0): Promise<void> {
  world.user.change({ beans, wealth })
  await world.settle()
}

const itemsOf = ({ screen }: World, list: string) => (screen.find(list) as UiList).items

/**
 * Gives the title of the first card whose load_kuangxuan child is visible, or undefined if no card
 * has one.
 */
const recommended = (world: World) =>
  itemsOf(world, 'list_room_type').find((card) => card.getChild('load_kuangxuan')?.visible)?.title

/** Presses a part, or an item of a list, and waits half a second, in which a window can open. */
async function tap(world: World, name: string, index?: number): Promise<void> {
  // Compared with undefined because 0 is a valid index, the first item of a list.
  await (index === undefined ? world.screen.press(name) : world.screen.pick(name, index))
  await world.run(500)
}

/** Waits for the table, returns to the hall, and gives the room's id. */
async function visit(world: World): Promise<number> {
  const { roomCtrl } = world.app
  await world.player.reach('table')
  // Read before the exit, so that it is the room of the table just reached, whatever leaving does
  // to the controller.
  const { roomId } = roomCtrl
  roomCtrl.exit()
  await world.player.reach('hall')
  await world.run(1000)
  return roomId
}

test('a player comes back to the station that he chose, and his next fast start remembers it', async () => {
  const world = await atRooms(300000)
  expect(recommended(world)).toBe('中级场')
  await carry(world, 15000)
  expect(recommended(world)).toBe('初级场')

  // The purse stays at 15000 from here on, for the second player too. His different room, 2180012,
  // therefore comes from the station remembered for the first player and not from the coins.
  await tap(world, 'list_switcher', 1)
  await tap(world, 'list_room_type', 0)
  expect(await visit(world)).toBe(2180031)
  await tap(world, 'btn_fast_start')
  expect(await visit(world)).toBe(2180032)

  await world.open()
  await world.login()
  await tap(world, 'btn_fast_start')
  expect(await visit(world)).toBe(2180032)

  await world.logout()
  await world.login({ phone: '13800000002' })
  await carry(world, 15000)
  await tap(world, 'btn_fast_start')
  expect(await visit(world), "another player's first").toBe(2180012)
})

test('a player whom a room does not take is told why, or is shown how he can play', async () => {
  // With 500 coins and no eggs there is nothing to exchange, so the shortage question comes at
  // once.
  const world = await atRooms(500)
  const { screen, app } = world
  const openShop = vi.spyOn(app.AppEmbedModule.instance, 'openShop').mockReturnValue(true)
  await tap(world, 'list_room_type', 0)
  expect(screen.message).toBe(SHORT_OF_COINS)
  await tap(world, 'btn_agree')
  expect(openShop).toHaveBeenCalledWith('hpbean')

  // An offer of the operator comes before the shop.
  const popups = app.ServiceCenter.instance.getService('PopupService')!
  const triggerPopup = vi.fn(() => true)
  popups.registerPopupCustom('offer', { popUpName: () => '', checkPopUp: () => true, triggerPopup })
  popups.addPopup({ popupName: 'offer', popScene: PopupSceneType.Supplement, popGroupId: -1, sortId: 1 })
  await tap(world, 'list_room_type', 1)
  // The offer learns which room was refused and its minimum: 10000, against the 500 coins still
  // carried. The empty message shows that the shortage question stayed away.
  const occasion = { roomMode: 12, minScore: 10000, roomId: ROOM.doubling, fromScene: '二级房间点击房间入口' }
  expect([screen.message, triggerPopup.mock.calls]).toEqual(['', [['supplement', occasion]]])

  // 21亿 is 2,100,000,000, so this purse is over the limit by a single coin.
  await carry(world, 2100000001)
  await tap(world, 'list_room_type', 4)
  expect(screen.message).toMatch('大于21亿')
  await tap(world, 'bg.btn_close')

  await carry(world, 300000)
  const { theObjectMgr } = await import('../src/net/lobby/model/object-mgr')
  theObjectMgr.getRoom(2180013)!.maintaining = true
  await tap(world, 'list_room_type', 2)
  expect(screen.toast).toBe('游戏正在维护中，请稍后尝试！')

  // Now 300000 coins are too many for the first room, and agreeing leads on to 2180012.
  await tap(world, 'list_room_type', 0)
  expect(screen.message).toMatch('前往更高级场')
  await tap(world, 'btn_agree')
  expect(await visit(world)).toBe(2180012)

  // With every room in the map under maintenance, the jump has nowhere to lead.
  for (const room of theObjectMgr.getRoomInfoMap().values()) room.maintaining = true
  const { UrlJumper } = await import('../src/shell/start/url-jumper')
  UrlJumper.jump('qzgame://goto_game?gameid=main')
  await world.run(500)
  expect(screen.message).toBe('没有找到合适的房间，请稍后再试！')
})

test('a player short of coins can turn eggs into coins at a room, and his answer can hold for a day', async () => {
  const world = await atRooms(900, 200)
  const { screen, app } = world
  await tap(world, 'list_room_type', 0)
  // One egg buys 20 coins: 155 × 20 = 3100. Together with the 900 carried that makes 4000, and 200
  // - 155 leaves 45 eggs, the profile expected further down.
  expect(screen.message).toBe('您携带金币不足！是否用【155】金蛋快捷购买【3100】金币？')
  await tap(world, 'btn_refuse')
  // The first press turns down the exchange, the second the window that follows it. The next tap
  // no longer offers eggs.
  await tap(world, 'btn_refuse')
  await tap(world, 'list_room_type', 0)
  expect(screen.message).toBe(SHORT_OF_COINS)
  await tap(world, 'btn_refuse')

  const store = app.ServiceCenter.instance.getService('DataStorageService')!
  // Dating the stored answer to yesterday ends its hold, so the exchange is offered again. The
  // other stored fields are kept.
  const rememberDate = shortDate(world.clock.now() - DAY)
  store.set('AutoWealthToHpbean', { ...store.get<object>('AutoWealthToHpbean'), rememberDate })

  // A purchase that throws leaves no wait open.
  vi.spyOn(app.ServiceCenter.instance.getService('MallService')!, 'purchaseMall').mockRejectedValueOnce(new Error())
  await tap(world, 'list_room_type', 0)
  await tap(world, 'comp_remember.btn_remember')
  await tap(world, 'btn_agree')
  expect([screen.toast, screen.isCovered, world.place]).toEqual(['购买失败', false, 'hall'])

  // The answer ticked before the failed purchase still holds: no question comes, and the mall,
  // rejected only once, now sells.
  await tap(world, 'list_room_type', 0)
  expect(screen.message).toBe('')
  await world.run(1000)
  expect(world.user.profile).toMatchObject({ beans: 4000, wealth: 45 })
  expect(await visit(world)).toBe(ROOM.plain)

  // Mall and lobby are slow. All that time the hall must be covered, so that the player can't tap anything else.
  await carry(world, 900, 400)
  // Delays replies by 1500 and messages whose url contains 6004 by 2500; undefined leaves other
  // traffic as it is.
  world.trouble = ({ kind, url }) =>
    kind === 'reply' ? 1500 : kind === 'message' && url.includes('6004') ? 2500 : undefined
  await tap(world, 'list_room_type', 0)
  // Looks every 100 until the hall is left, so a cover that lifts between the purchase and the
  // entry is noticed.
  while (world.place === 'hall') {
    expect([screen.message, screen.isCovered]).toEqual(['', true])
    await world.run(100)
  }
  expect(world.user.profile).toMatchObject({ beans: 4000, wealth: 245 })
})

test("a room's exact minimum is enough for the fast start, in the room list and for a start at the table", async () => {
  const world = await atRooms(1000)
  const place = () => world.server.backend.rooms.placeOf(world.user.id)
  await tap(world, 'btn_return')
  await tap(world, 'btn_fast_start')
  expect(await visit(world)).toBe(ROOM.plain)

  await carry(world, 10000)
  await tap(world, 'btn_game_1')
  await tap(world, 'list_room_type', 1)
  await world.clock.until(() => !!place()?.isPlaying)
  await playUntil(world, () => world.table.ends.length > 0)
  await world.run(3000)
  // The hand played can change the purse, so it is put back to exactly 10000, the minimum of this
  // room, before the next start.
  await carry(world, 10000)
  await tap(world, 'btn_Exit')
  await tap(world, 'btn_start')
  await world.run(3000)
  expect(place()).toMatchObject({ roomId: ROOM.doubling, isPlaying: true })
})

test('groups of rooms are entered like rooms: eggs become coins, and who is too rich is sent higher', async () => {
  const world = await atRooms(900, 200, groupRooms)
  const { screen } = world
  await tap(world, 'btn_fast_start')
  expect(screen.message).toMatch('【155】金蛋')
  await tap(world, 'btn_agree')
  expect(await visit(world)).toBe(ROOM.plain)

  await carry(world, 200000)
  const { UrlJumper } = await import('../src/shell/start/url-jumper')
  UrlJumper.jump('qzgame://goto_game?gameid=main&playMethod=1&roomType=1')
  await world.run(500)
  expect(screen.message).toMatch('前往更高级场')
  await tap(world, 'btn_agree')
  expect(await visit(world)).toBe(ROOM.doubling)
})

test('a match that is refused before the table has loaded leads back to the hall', async () => {
  const world = await atRooms(500)
  // The download takes 300 on the world's clock, while the 500 coins are below the 10000 that this
  // room asks. The direct call goes past the room list, where the player would have been stopped.
  world.download = () => new Promise((arrive) => world.clock.setTimeout(arrive, 300))
  world.app.plazaCtrl.enterRoom(ROOM.doubling, 218)
  await world.clock.until(() => world.place === 'table')
  await world.run(10000)
  expect(world.screen.shown).toEqual(['HallMainComp'])
})

test('a game that the lobby lists but this build lacks is said not to be open yet', async () => {
  const world = await openWorld()
  const { content } = world.server.backend.lobby
  // New arrays are put in place before the login. The added node copies the first one and differs
  // in its id and in pointing to game 232.
  content.games = [...content.games, { id: 232, name: '另一个', key: 'other', sort: 2 }]
  content.nodes = [...content.nodes, { ...content.nodes[0]!, id: 2, data: 232 }]
  await world.login()
  await tap(world, 'btn_game_12')
  await tap(world, 'listview', 0)
  expect([world.screen.toast, !!world.screen.find('list_room_type')]).toEqual(['该游戏暂未开放，敬请期待', false])

  // Gives the first toast time to go, so that the same text below comes from the jump.
  await world.run(3000)
  const { UrlJumper } = await import('../src/shell/start/url-jumper')
  UrlJumper.jump('qzgame://goto_game?gameid=232')
  await world.run(500)
  expect(world.screen.toast).toBe('该游戏暂未开放，敬请期待')
})

test('the pictures about eight hearts open by themselves once, and the rules at the chosen station', async () => {
  const world = await atRooms(60000)
  const { screen, app } = world
  const chosenRules = () => itemsOf(world, 'list_tabBtn').find((tab) => (tab as UiButton).selected)?.title
  await tap(world, 'list_switcher', 2)
  await tap(world, 'btn_know')
  await tap(world, 'list_switcher', 0)
  // Returning to the third station mustn't open the pictures a second time.
  await tap(world, 'list_switcher', 2)
  expect(screen.shown).not.toContain('PictureComp')

  await tap(world, 'btn_rule')
  expect(chosenRules()).toBe('八红桃')
  await tap(world, 'btn_pictureRule')
  await tap(world, 'btn_detail')
  app.AppEmbedModule.instance.showRuleByMode(4)
  await world.run(500)
  // Cutting off the first entry leaves the windows above the hall, here just the rules.
  expect([screen.shown.slice(1), chosenRules()]).toEqual([['GameRuleComp'], '经典翻簇'])
  expect(screen.find('btn_pictureRule')).toBeNull()

  app.AppEmbedModule.instance.closeRule()
  app.AppEmbedModule.instance.showRuleByMode(1, 232)
  await world.run(500)
  expect([screen.shown.slice(1), screen.toast]).toEqual([[], '规则加载失败，请稍后再试'])
})
