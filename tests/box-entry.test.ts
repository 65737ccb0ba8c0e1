/*
 * Plays through the life of private rooms: the owner chooses rules and creates a room, friends
 * join it by its number, and the history lists it afterwards. The tests press the buttons of the
 * hall and compare what the screen says with the rules and totals that the table's host holds. To
 * change players, a test opens the app again in the same world and logs in with another phone
 * number, while the server keeps its rooms. Read a room's number before that, because `boxOf`
 * looks for the table of the current user.
 */
import { expect, test } from 'vitest'
import type { UiButton } from '../src/platform/ui/button'
import type { UiList } from '../src/platform/ui/list'
import { friendJoins } from './support/private-table'
import { playUntil } from './support/seated'
import { heardEvents, tap, troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

/**
 * The place of a character is the place of its key in `list_Num`: "1" is item 0 and "0" is item
 * 10. The two letters are the keys that take digits back.
 */
const KEYS = '123456789r0d'

/**
 * Presses no key to confirm, because the window sends the number by itself once it is complete.
 */
async function dial(world: World, keys: string): Promise<void> {
  for (const key of keys) await world.screen.pick('list_Num', KEYS.indexOf(key))
  await world.settle()
}

async function atBoxes(): Promise<World> {
  const world = await openWorld()
  await world.login()
  await tap(world, 'btn_game_22')
  return world
}

/**
 * Gives undefined as long as the user sits at no table.
 */
const boxOf = (world: World) => world.tableOf(world.user.id)?.host.rules.box

// Each case has the buttons to press, the rules that must result, and two texts: the third word of
// the invitation and the line about the rounds at the table. The third button is looked up again
// at the end, so its position in the list matters. Rules that a case leaves out aren't checked.
test.each([
  [
    ['btn_round2', 'btn_upLvl1', 'btn_tipNum0', 'btn_tuoguan0'],
    { gameMode: 0, goalLevel: 14, hands: 0, promotionLevel: 4, shownCards: 27, autoPlaySeconds: 0, tribute: true },
    ['过A', '过A'],
  ],
  [
    ['btn_round2', 'btn_mode1', 'btn_tipNum2', 'btn_jinggong'],
    { gameMode: 4, goalLevel: 0, hands: 12, shownCards: 7, autoPlaySeconds: 30, tribute: false },
    ['12局', '0/12局'],
  ],
])('a private room gets the rules that its owner chose, and the hall keeps them: %j', async (choices, rules, told) => {
  const world = await atBoxes()
  await tap(world, ...choices, 'btn_Create')
  await world.player.reach('table')
  expect(boxOf(world)).toMatchObject(rules)
  const copied: string[] = []
  world.app.host.facts.address = 'https://play.example/'
  // `push` returns the new length, which is at least 1, so the app is told that copying has
  // worked.
  world.app.host.actions.copyText = async (text) => copied.push(text) > 0
  await world.clock.until(() => !!world.table.find('btn_invite'))
  await world.screen.press('btn_invite')
  expect([copied[0]?.split(' ')[2], world.table.text('round_info_comp')]).toEqual(told)

  world.app.roomCtrl.exit()
  await world.player.reach('hall')
  await world.run(1000)
  await tap(world, 'btn_game_22')
  // The window has been opened anew, so the selected button shows that the choice was kept.
  expect((world.screen.find(choices[2]!) as UiButton).selected).toBe(true)
})

test('a private room is created only once while the player waits; without an answer he can try again', async () => {
  const world = await atBoxes()
  world.network.delay = 300
  const create = world.screen.find('btn_Create') as UiButton
  // Loses the request for the room. No answer can come, and the waiting has to end by itself with
  // a message.
  troubleOnce(world, ({ kind, toServer }) => kind === 'message' && toServer, 'drop')
  await tap(world, 'btn_Create')
  // Goes to the button directly, so that the second click arrives even while the screen is
  // covered.
  create.emit('click')
  expect(world.screen.text('txt_tip')).toBe('正在创建房间...')
  await world.clock.until(() => world.screen.toast === '网络异常，请稍后重试')
  expect(world.screen.isCovered).toBe(false)

  // Cut the line, because a real line that has lost a message doesn't go on.
  world.network.cut()
  await world.run(5000)
  await world.screen.press('btn_Create')
  create.emit('click')
  await world.run(10000)
  expect([world.place, world.screen.message, world.screen.isCovered]).toEqual(['table', '', false])
})

test('a player who asks for two private rooms at once gets the first, even if the line is cut meanwhile', async () => {
  const world = await atBoxes()
  await tap(world, 'btn_Create')
  await world.player.reach('table')
  const { number } = boxOf(world)!
  world.device.texts.clear()
  await world.open()
  await world.login({ phone: '13800000002' })
  const { app, screen } = world

  // In the first round the line holds; in the second it is cut just before both requests. Either
  // way the request for room 1 must be ignored, without a message about a wrong number.
  for (const isCut of [false, true]) {
    if (isCut) world.network.cut()
    app.plazaCtrl.joinBox(number)
    app.plazaCtrl.joinBox(1)
    await world.player.reach('table')
    expect([boxOf(world)?.number, screen.message]).toEqual([number, ''])
    app.roomCtrl.exit()
    await world.player.reach('hall')
    await world.run(1000)
  }

  await tap(world, 'btn_game_22')
  // Now the wrong number comes first. Its refusal must be shown, and the click that follows it
  // must not create a room.
  app.plazaCtrl.joinBox(1)
  screen.find('btn_Create')!.emit('click')
  await world.run(1000)
  expect([world.place, screen.toast]).toEqual(['hall', '房间号错误'])
})

test('a friend joins a private room by its number, after he has typed a wrong one', async () => {
  const world = await atBoxes()
  const last = await heardEvents()
  // Left over from another way of entering. The report of the new room must not repeat it, so an
  // empty `enter_type` is expected below.
  world.app.roomCtrl.enterScene = '房间列表'
  await tap(world, 'btn_Create')
  await world.player.reach('table')
  // A precision of -1 allows a difference of less than 5, since the limit is half of 10 to the
  // power of 1.
  expect(last('c_enter_room')).toMatchObject({ enter_type: '', enter_time_consuming: expect.closeTo(0, -1) })
  const { number } = boxOf(world)!
  // The friend has another phone, which keeps nothing of the owner.
  world.device.texts.clear()
  await world.open()
  await world.login({ phone: '13800000002' })

  await tap(world, 'btn_game_22', 'btn_Join')
  // Starts by deleting from an empty field, which must do no harm. The refused number also closes
  // the window, so the next attempt has to open it again.
  await dial(world, 'd012345')
  expect([world.screen.toast, world.screen.find('list_Num')]).toEqual(['房间号错误', null])
  await tap(world, 'btn_Join')
  // The two letters must remove 9, 8 and 7 again, so that just the room's number is sent.
  await dial(world, `98r7d${number}`)
  await world.player.reach('table')
  expect(boxOf(world)?.number).toBe(number)
})

// The second case adds three friends to the owner, which takes all four seats.
test.each([
  ['is playing already', (world: World) => playUntil(world, () => world.table.isMyTurn), '牌局已经开始'],
  ['is full', (world: World) => ['甲', '乙', '丙'].map((name) => friendJoins(world, name)), '房间已满'],
])('a friend who wants to join a private room that %s is told so', async (_, happens, reason) => {
  const world = await atBoxes()
  await tap(world, 'btn_Create')
  await world.player.reach('table')
  const { number } = boxOf(world)!
  await happens(world)
  world.device.texts.clear()
  await world.open()
  await world.login({ phone: '13800000002' })
  world.app.plazaCtrl.joinBox(number)
  await world.clock.until(() => !!world.screen.message)
  expect(world.screen.message).toBe(`进入房间失败\n${reason}`)
  await world.player.reach('hall')
})

test('the history has one row for each set with the sums of its hands, and none when it fails to load', async () => {
  const world = await atBoxes()
  await tap(world, 'btn_Create')
  await world.player.reach('table')
  // Fetched before the app is opened again, to compare the history with the host's own totals.
  const played = world.tableOf(world.user.id)!
  const chair = [0, 1, 2, 3].find((each) => played.host.seat(each)?.user === world.user)!
  // Two hands, so that one row with their sum differs from a row for each hand.
  await playUntil(world, () => world.table.ends.length === 2)
  // The history must come from what the back end has stored, not from what it or the app still
  // remembers.
  world.server.backend.restart()
  await world.open()
  await world.login()

  await tap(world, 'btn_game_22', 'btn_Record')
  const rows = (world.screen.find('recordList') as UiList).items
  const read = (name: string) => rows.map((row) => row.getChild(name)?.text)
  expect(read('dateText1')).toEqual([`对局号:${played.host.rules.box?.number}`])
  expect(read(`comp_Player${chair}.text_Score`)).toEqual([String(played.totals[chair])])
  // The player created the room himself, so his seat carries both marks.
  expect(['owner', 'user'].map((mark) => rows[0]?.getController(`comp_Player${chair}.${mark}`)?.selectedIndex)).toEqual(
    [1, 1],
  )

  await tap(world, 'frame.btn_close')
  // Cuts just the requests for the history; the rest of the traffic goes on.
  world.trouble = ({ url }) => (url.includes('roomlogs') ? 'cut' : undefined)
  await tap(world, 'btn_Record')
  await world.clock.until(() => !!world.screen.find('noneRecord'), 20000)
  await world.run(100)
  expect(world.screen.toast).toBe('网络异常，请稍后重试')
})
