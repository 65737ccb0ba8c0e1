import { expect, test, vi } from 'vitest'
import { playUntil, ROOM, sitDown } from './support/seated'
import { tapAtTable } from './support/steps'
import { openWorld, type World } from './support/world'

async function atTable(roomId: number): Promise<World> {
  const world = await openWorld()
  await world.login()
  await sitDown(world, roomId)
  return world
}

async function closeResult(world: World): Promise<void> {
  await playUntil(world, () => world.table.find('btn_Exit'))
  await world.run(1000)
  await tapAtTable(world, 'btn_Exit')
}

const names = ({ table }: World) => [0, 1, 2, 3].map((view) => table.text(`comp_player${view}.txt_nickname`))

test('a player chats, changes his settings, reloads in the middle of a hand, and leaves after it', async () => {
  const world = await atTable(ROOM.plain)
  await playUntil(world, () => world.table.hand.length > 0)
  expect(world.table.words).toContain('本场门票消耗2金币')
  await playUntil(world, () => world.table.isMyTurn)

  const said: unknown[] = []
  world.app.mvc.on('GameUserChat', (chat) => said.push(chat))
  await tapAtTable(world, 'btn_chat')
  await world.screen.pick('list_text', 2)
  await tapAtTable(world, 'btn_chat')
  expect(said).toContainEqual({ pos: 0, msgType: 103 })
  expect([world.screen.toast, world.screen.find('list_text')]).toEqual(['发言太频繁了, 喝杯茶休息一下吧', null])

  await tapAtTable(world, 'btn_menu', 'setting')
  const { gender } = world.user.profile
  await world.screen.press(gender === 1 ? 'checkbox_female' : 'checkbox_male')
  expect(world.user.profile.gender).toBe(gender)
  await world.screen.press('btn_close')
  await world.settle()
  expect(world.user.profile.gender).toBe(gender === 1 ? 2 : 1)
  await tapAtTable(world, 'exit')
  expect(world.place).toBe('table')

  const before = { hand: world.table.hand.sort(), names: names(world) }
  const onServer = world.tableOf(world.user.id)
  await world.open()
  await world.player.reach('table')
  await world.clock.until(() => world.table.hand.length > 0)
  await world.settle()
  expect(world.tableOf(world.user.id)).toBe(onServer)
  expect(names(world)).toEqual(before.names)
  expect(before.hand).toEqual(expect.arrayContaining(world.table.hand))
  expect(world.table.seen()).toEqual(world.table.truth())

  await closeResult(world)
  expect(world.table.find('btn_ready')).not.toBeNull()

  const answer = vi.spyOn(world.app.late.roomCtrl, 'answerContinue').mockReturnValue()
  world.app.mvc.send(world.app.EVT.TeamPlayContinue, 7)
  await world.run(4500)
  expect(world.screen.text('btn_refuse')).toBe('拒绝(1)')
  await world.run(1000)
  expect(answer.mock.calls).toEqual([[7, false]])

  await tapAtTable(world, 'btn_menu', 'exit')
  await world.player.reach('hall')
})

test('a search for a table can be given up after a while, and is not begun with too few coins', async () => {
  const world = await atTable(ROOM.doubling)
  const { table, app } = world
  await closeResult(world)

  // The room has taken the request, and finds nobody.
  world.trouble = ({ toServer, url }) => (toServer && url.includes(':7001') ? 'drop' : undefined)
  app.mvc.send(app.EVT.MatchTableStart)
  app.mvc.send(app.EVT.MatchTableInLine, 255)
  await world.run(7500)
  expect([table.text('txt_match_time'), table.find('btn_match_cancel'), names(world)[1]]).toEqual(['7', null, ''])
  await world.run(1000)
  await tapAtTable(world, 'btn_match_cancel')
  world.trouble = null

  const offers: unknown[] = []
  app.mvc.on(app.EVT.PopupFlowFinished, ({ scene }) => offers.push(scene))
  world.user.change({ beans: 500 })
  await world.settle()
  await tapAtTable(world, 'btn_start')
  expect([offers, table.find('match_text_comp')]).toEqual([['supplement'], null])

  app.mvc.send(app.EVT.MatchTableInLine, 2)
  await world.player.reach('hall')
})

test('a room that is lost offers a new start, and a player who has outgrown it moves up and plays on', async () => {
  const world = await atTable(ROOM.plain)
  const { table, app } = world
  await closeResult(world)
  for (const time of [1, 2]) {
    app.mvc.send(app.EVT.BeKickedoutOfRoom, 255)
    await world.run(400)
    await tapAtTable(world, 'btn_start')
    await playUntil(world, () => table.isMyTurn)
    if (time === 1) await closeResult(world)
  }

  await playUntil(world, () => table.find('btn_Again'))
  world.user.change({ beans: 30000 })
  await world.settle()
  await playUntil(world, () => table.isMyTurn)
  expect(app.late.roomCtrl.roomId).toBe(ROOM.doubling)
  await closeResult(world)
  await tapAtTable(world, 'btn_start')
  expect(table.find('btn_start')).toBeNull()
})
