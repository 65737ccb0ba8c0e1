/*
 * Drives the app through its own buttons against servers in memory, and checks the table screen
 * when a hand or the search for the next one is disturbed. Every test builds its own world with
 * `atTable`, lets simulated time pass, and compares what the app shows with what the server holds.
 * Some disturbances are raised as events inside the app, others on the server or the network. The
 * last test runs one body over `losses`, whose keys serve both as test titles and to look up the
 * disturbance.
 */
import { expect, test, vi } from 'vitest'
import type { RoomTable } from '../server/room/table'
import { i32, u8 } from '../src/net/core/byte-archive'
import { gs_opcodes as gs } from '../src/net/defs/gs-opcodes'
import { playUntil, ROOM, sitDown } from './support/seated'
import { tapAtTable } from './support/steps'
import { openWorld, type World } from './support/world'

async function atTable(roomId: number): Promise<World> {
  const world = await openWorld()
  await world.login()
  await sitDown(world, roomId)
  return world
}

/**
 * Closes only the result. The player stays at the table afterwards, and leaving for the hall takes
 * a further step through the menu.
 */
async function closeResult(world: World): Promise<void> {
  await playUntil(world, () => world.table.find('btn_Exit'))
  await world.run(1000)
  await tapAtTable(world, 'btn_Exit')
}

/**
 * Ordered by view on the screen, not by the server's chair.
 */
const names = ({ table }: World) => [0, 1, 2, 3].map((view) => table.text(`comp_player${view}.txt_nickname`))

test('a player chats, changes his settings, reloads in the middle of a hand, and leaves after it', async () => {
  const world = await atTable(ROOM.plain)
  await playUntil(world, () => world.table.hand.length > 0)
  expect(world.table.words).toContain('本场门票消耗2金币')
  await playUntil(world, () => world.table.isMyTurn)

  // No time passes between the change and the reading, so the sign has to follow the network at
  // once.
  const signs = (['none', 'unknown'] as const).map((network) => {
    world.app.host.setNetwork(network)
    return world.table.find('loader_wifi')?.icon
  })
  expect(signs).toEqual(['ui://gMain/net_none', 'ui://gMain/net_wifi'])

  const said: unknown[] = []
  world.app.mvc.on('GameUserChat', (chat) => said.push(chat))
  await tapAtTable(world, 'btn_chat')
  await world.screen.pick('list_text', 2)
  // This second tap comes too soon after the first message, so it brings up the toast and the list
  // stays closed.
  await tapAtTable(world, 'btn_chat')
  expect(said).toContainEqual({ pos: 0, msgType: 103 })
  expect([world.screen.toast, world.screen.find('list_text')]).toEqual(['发言太频繁了, 喝杯茶休息一下吧', null])

  await tapAtTable(world, 'btn_menu', 'setting')
  const { gender } = world.user.profile
  await world.screen.press(gender === 1 ? 'checkbox_female' : 'checkbox_male')
  // The press alone doesn't reach the profile on the server. The new gender is there once the
  // window is closed and the messages are handled.
  expect(world.user.profile.gender).toBe(gender)
  await world.screen.press('btn_close')
  await world.settle()
  expect(world.user.profile.gender).toBe(gender === 1 ? 2 : 1)
  await tapAtTable(world, 'exit')
  expect(world.place).toBe('table')

  // Kept now because `open` replaces `world.table`, `world.screen` and `world.app`.
  const before = { hand: world.table.hand.sort(), names: names(world) }
  const onServer = world.tableOf(world.user.id)
  await world.open()
  await world.player.reach('table')
  await world.clock.until(() => world.table.hand.length > 0)
  await world.settle()
  expect(world.tableOf(world.user.id)).toBe(onServer)
  expect(names(world)).toEqual(before.names)
  // The hand went on during the reload and cards may have left it since. So the new hand only has
  // to be contained in the old one, not equal to it.
  expect(before.hand).toEqual(expect.arrayContaining(world.table.hand))
  expect(world.table.seen()).toEqual(world.table.truth())

  await playUntil(world, () => world.table.find('btn_Exit'))
  // Replaces the answer, so that the refusal is recorded but goes no further.
  const answer = vi.spyOn(world.app.roomCtrl, 'answerContinue').mockReturnValue()
  world.app.mvc.send(world.app.EVT.TeamPlayContinue, 7)
  // Nobody presses a button here. After 4500 ms the countdown still shows 1, and by 5500 ms the
  // app has refused by itself, exactly once and with the 7 from the event.
  await world.run(4500)
  expect(world.screen.text('btn_refuse')).toBe('拒绝(1)')
  await world.run(1000)
  expect(answer.mock.calls).toEqual([[7, false]])

  await closeResult(world)
  expect(['btn_ready', 'comp_clock_node'].map((part) => !!world.table.find(part))).toEqual([true, false])

  await tapAtTable(world, 'btn_menu', 'exit')
  await world.player.reach('hall')
})

test('a search for a table can be given up after a while, and is not begun with too few coins', async () => {
  const world = await atTable(ROOM.doubling)
  await playUntil(world, () => world.table.isMyTurn)
  await world.open()
  await playUntil(world, () => world.table.isMyTurn)
  // Taken only after the reload, since objects from before it belong to the run that has ended.
  const { table, app } = world
  expect(table.find('btn_match_cancel')).toBeNull()
  await closeResult(world)

  // Let the app believe that the room is looking for a table. The room never hears of that, so it finds none.
  app.mvc.send(app.EVT.MatchTableStart)
  app.mvc.send(app.EVT.MatchTableInLine, 255)
  await world.run(7500)
  // The time is shown in whole seconds, so 7500 ms read as 7. The cancel button is still absent
  // then, but can be tapped a second later.
  expect([table.text('txt_match_time'), table.find('btn_match_cancel'), names(world)[1]]).toEqual(['7', null, ''])
  await world.run(1000)
  await tapAtTable(world, 'btn_match_cancel')
  // The room has seated him before it heard of that. He gives the chair back, and can ask for another one at once.
  const { room } = world.tableOf(world.user.id)!.host as RoomTable
  const guest = room.guests.get(world.user.id)!
  guest.tell(gs.GR_MDM_USER, gs.GR_SUB_R_USER_SITDOWN, i32(0))
  // Slows the line so that the server and the app disagree long enough to be observed.
  world.network.delay = 100
  // Waits for the client to be uninitialised first and complete after that. Waiting for completion
  // alone could be met by an earlier state.
  for (const isSeated of [false, true]) await world.clock.until(() => table.client?.isInitComplete === isSeated)
  await world.run(150)
  // The server has already freed the chair while the app still takes the player to be seated. The
  // tap on `btn_start` falls into this gap.
  expect([!!guest.table, app.roomCtrl.self?.inSit()]).toEqual([false, true])
  await tapAtTable(world, 'btn_start')
  world.network.delay = 1
  await world.run(2000)
  expect([!!guest.table, !!table.find('btn_start')]).toEqual([true, false])
  await closeResult(world)

  const offers: unknown[] = []
  app.mvc.on(app.EVT.PopupFlowFinished, ({ scene }) => offers.push(scene))
  // With 500 coins he is below what this room asks, so the start leads to the `supplement` offer
  // and no search is shown.
  world.user.change({ beans: 500 })
  await world.settle()
  await tapAtTable(world, 'btn_start')
  expect([offers, table.find('match_text_comp')]).toEqual([['supplement'], null])

  app.mvc.send(app.EVT.MatchTableInLine, 2)
  await world.player.reach('hall')
})

test('a player who was sent out of a room can start again, and one too rich for it moves up', async () => {
  const world = await atTable(ROOM.plain)
  const { table, app } = world
  await closeResult(world)
  for (const time of [1, 2]) {
    app.mvc.send(app.EVT.BeKickedoutOfRoom, 255)
    // Cuts the room's line only. The hall's connection has to survive, which is why `working`
    // stays true while `connect` is false.
    world.network.cut('ws://127.0.0.1:6004')
    await world.run(2000)
    expect([app.plazaCtrl.working, app.roomCtrl.connect]).toEqual([true, false])
    await tapAtTable(world, 'btn_start')
    await playUntil(world, () => table.isMyTurn)
    // The second hand is left running, because its result is needed below.
    if (time === 1) await closeResult(world)
  }

  await playUntil(world, () => table.find('btn_Again'))
  // The coins change while the result is on show, so the next hand has to go by the new sum and is
  // played in the doubling room.
  world.user.change({ beans: 200000 })
  await world.settle()
  await playUntil(world, () => table.isMyTurn)
  expect(app.roomCtrl.roomId).toBe(ROOM.doubling)
  await closeResult(world)
  await tapAtTable(world, 'btn_start')
  expect(table.find('btn_start')).toBeNull()
})

/** Parts of the table that only show during a hand. */
const OF_A_HAND = [
  'strip',
  'comp_clock_node',
  'comp_tuoguan',
  'comp_nobig',
  'btn_out_card',
  'btn_can_not_out',
  'btn_double',
  'btn_sort',
  'btn_use',
  'txt_bomb_times',
]

/** Ways in which a hand ends for the player without a result. */
const losses = {
  async 'the player comes back long after its end'(world: World, host: RoomTable) {
    // Only attempts to open a connection fail, so the existing line must be cut separately.
    // `trouble` has to be cleared before the player can come back.
    world.trouble = ({ kind }) => (kind === 'open' ? 'cut' : undefined)
    world.network.cut()
    await world.clock.until(() => !host.hasPlayers, 600000)
    world.trouble = null
    await world.player.reach('table')
  },
  async 'the room restarts after an error of the line'(world: World) {
    world.table.client!.getRoomSession()!.m_sigConnectError(-1, '')
    world.server.restart()
  },
  'the player is sent out of the room'(world: World, host: RoomTable) {
    // Here the message comes from the server, whereas the test above raises the event within the
    // app.
    const guest = host.room.guests.get(world.user.id)!
    host.game.close()
    guest.tell(gs.GR_MDM_USER, gs.GR_SUB_R_USER_KICKEDOUTROOM, u8(1), '')
  },
  'the server takes the player off his chair'(world: World, host: RoomTable) {
    host.game.close()
    host.room.standUp(host.room.guests.get(world.user.id)!)
  },
  'its table is dissolved'(_world: World, host: RoomTable) {
    host.game.dissolve()
    host.endHand([])
  },
}

// The last column names a part from `OF_A_HAND` that must be visible before the hand is lost. It
// fixes the stage of the hand at which the loss strikes, and proves that there was something to
// clear away.
test.each<[keyof typeof losses, keyof typeof ROOM, shown: string]>([
  ['the player comes back long after its end', 'plain', 'comp_tuoguan'],
  ['the room restarts after an error of the line', 'doubling', 'btn_double'],
  ['the player is sent out of the room', 'plain', 'btn_out_card'],
  ['the server takes the player off his chair', 'doubling', 'btn_out_card'],
  ['its table is dissolved', 'doubling', 'btn_double'],
])('a hand leaves nothing on the table, and the next one can be started, when %s', async (loss, room, shown) => {
  const world = await atTable(ROOM[room])
  const { table } = world
  await world.clock.until(() => !!table.find(shown), 60000)
  await losses[loss](world, world.tableOf(world.user.id)!.host as RoomTable)
  await world.run(5000)
  // Filtering by name makes a failure list the parts that were left over.
  expect(OF_A_HAND.filter((part) => table.find(part))).toEqual([])
  table.press('btn_start')
  // 27 cards in hand show that a new hand was really dealt, not merely that the button reacted.
  await world.clock.until(() => table.hand.length === 27)
})
