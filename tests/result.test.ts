/*
 * Checks what happens between the last card of a hand and the next deal: the result with its
 * scores, the wish to play again or elsewhere, and the ways in which a lost line, an open panel,
 * too few or too many coins, a team or a private room can disturb it. Some tests let the player
 * play through real hands, others stage the cards so that the hand ends at a known moment.
 * `toResult` and `again` form the usual loop, and many checks compare the result with the coins on
 * the player's account.
 */
import { expect, test, vi } from 'vitest'
import type { HandEnd } from '../src/game218/client/settlement'
import { TeamUser } from '../src/net/lobby/model/team'
import { roomTable } from './support/private-table'
import { playUntil, ROOM, sitDown } from './support/seated'
import { StagedHand } from './support/staged-hand'
import { inHall } from './support/steps'
import type { World } from './support/world'

async function toResult(world: World): Promise<HandEnd> {
  // Counting the ends first keeps the result of an earlier hand from being taken for the new one.
  const before = world.table.ends.length
  await playUntil(world, () => world.table.ends.length > before && world.table.find('btn_Again'))
  await world.run(500)
  return world.table.ends.at(-1)!
}

async function again(world: World): Promise<void> {
  world.table.press('btn_Again')
  await world.run(500)
}

/**
 * Reads one column of the result from the top row to the bottom.
 */
const column = ({ table }: World, name: string) => [0, 1, 2, 3].map((row) => table.text(`player${row}.${name}`).trim())

test.each([
  ['where he sits down', ROOM.plain, 10000],
  ['where tables are found', ROOM.doubling, 200000],
])(
  '"again" works ten times in a row %s, with rising levels and the scores that the server pays',
  async (_, roomId, beans) => {
    const world = await inHall()
    await sitDown(world, roomId, beans)
    // The sets collect who sits at chair 1 and which levels were played. One rival in ten hands
    // means that the table has stayed together.
    const [rivals, ranks] = [new Set<number>(), new Set<number>()]
    let tributes = 0
    world.app.mvc.on('GameStartJinGong', () => tributes++)
    for (let hand = 0; hand < 10; hand++) {
      await playUntil(world, () => world.table.isMyTurn)
      rivals.add(world.tableOf(world.user.id)!.host.seat(1)!.user.id)
      ranks.add(world.table.client!.nowMainCard)
      // Read during his turn, so whatever was charged before it stays out of the difference.
      const before = world.user.profile.beans
      const { playerData } = await toResult(world)
      const scores = column(world, 'txt_Score').map(Number)
      expect(scores[0]).toBe(world.user.profile.beans - before)
      // The rows are ordered by rank and not by chair, so both lists are sorted. They are sorted
      // as text, which is no numeric order but the same one on both sides.
      expect(scores.toSorted()).toEqual(playerData.map(({ score }) => score).toSorted())
      await again(world)
      expect(world.table.find('btn_Again')).toBeNull()
    }
    expect([rivals.size, ranks.size > 3, tributes > 3]).toEqual([1, true, true])
    expect(world.server.complaints).toEqual([])
  },
)

test.each([
  ['where he sits down', ROOM.plain, 10000],
  ['where tables are found', ROOM.doubling, 200000],
])(
  'on a slow line "again" is not asked for a second time %s, and a lost wish can be repeated',
  async (_, roomId, beans) => {
    const world = await inHall()
    await sitDown(world, roomId, beans)
    const asksAgain = () => ['btn_start', 'btn_ready'].some((name) => world.table.find(name))
    await toResult(world)
    world.network.delay = 700
    world.table.press('btn_Again')
    let hasAsked = false
    // Looks every 100 ms for six seconds, so that a button which flashes up only briefly is caught
    // too.
    for (let i = 0; i < 60; i++) {
      await world.run(100)
      hasAsked ||= asksAgain()
    }
    expect(hasAsked).toBe(false)

    world.network.delay = 1
    await toResult(world)
    // The wish never reaches the room. With no answer for 11 seconds, the app has to offer the
    // button again.
    world.trouble = ({ toServer, url }) => (toServer && url.includes('7001') ? 'drop' : undefined)
    await again(world)
    await world.run(11_000)
    expect(asksAgain()).toBe(true)
  },
)

test('who asks for another table is not asked again when he has left this one, nor loses his hand there', async () => {
  const world = await inHall()
  const { table, app } = world
  await sitDown(world, ROOM.doubling, 200000)
  await toResult(world)
  // Lets the first message to the room pass and holds back the later ones for three seconds. The
  // counter comes last in the condition, so other traffic doesn't raise it.
  let requests = 0
  world.trouble = ({ kind, toServer, url }) =>
    kind === 'message' && toServer && url.includes('7001') && requests++ > 0 ? 3000 : undefined
  table.press('btn_Change')
  await world.clock.until(() => !table.client?.inSit())
  for (let i = 0; i < 20; i++) {
    await world.run(100)
    expect(table.find('btn_start')).toBeNull()
  }
  world.trouble = null
  await world.clock.until(() => table.hand.length > 20)
  // This is the late answer to another search for a table, which the room has refused.
  app.mvc.send(app.EVT.MatchTableInLine, 2)
  await world.run(500)
  // A hand that is still complete shows that the stale answer hasn't cleared the table.
  expect(table.hand.length).toBeGreaterThan(20)
})

/**
 * Plays a hand in which the player and his partner finish first. Returns when the server has just got the last card,
 * before the app knows of it.
 */
async function lastCard(meanwhile?: (world: World) => unknown): Promise<World> {
  const world = await inHall()
  // Chairs 0 and 2 are partners. With one card each they finish first and second, and the hand is
  // over while both rivals still hold two cards.
  const hand = await StagedHand.begin(world, { hands: ['♠3', '♦3 ♦5', '♠4', '♦6 ♦7'] })
  hand.play(0, '♠3')
  hand.pass(1)
  // Runs while the hand is still open, so what it does here comes before the last card.
  await meanwhile?.(world)
  await world.run(500)
  hand.play(2, '♠4')
  return world
}

test('the result opens on time when the line is lost at the last card, and explains its multiplier', async () => {
  const world = await lastCard()
  const { table } = world
  await world.clock.until(() => table.ends.length > 0)
  world.network.cut()
  // The result opens between 1200 and 1600 ms after the end is known. The line is cut just before,
  // so the wait must not depend on the server.
  await world.run(1200)
  expect(table.find('btn_Again')).toBeNull()
  await world.run(400)
  expect(column(world, 'txt_Score')).toEqual(['40', '40', '-40', '-40'])
  expect(column(world, 'txt_Rank')).toEqual(['1', '2', '3', '4'])
  await world.run(5000)
  table.press('btn_TipTimes')
  // The rival's part is (1 + 1) / 2 = 1, which leaves the total at the 4 of the first factor.
  expect(['txt_KouType', 'txt_RateRival', 'txt_RateTotal'].map(table.text)).toEqual(['x4', 'x(1+1)/2', 'x4'])
  table.press('player0')
  expect(table.find('comp_TipRate')).toBeNull()
  await again(world)
  await playUntil(world, () => table.hand.length > 20)
})

test.each([
  ['while the end is on its way', false],
  ['before the last card', true],
])('who loses the line %s gets the result when he is back, and gets it once', async (_, isEarlier) => {
  const world = await inHall()
  const { table, network } = world
  const hand = await StagedHand.sitDown(world, ROOM.doubling, 50000)
  hand.deal({ hands: ['♠3', '♦3 ♦5', '♠4 ♠5 ♠6 ♠7 ♠8', '♦6 ♦7'] })
  await playUntil(world, () => table.find('btn_double'))
  table.press('btn_double')
  hand.declineDoubling(1, 2, 3)
  await world.run(1000)
  hand.play(0, '♠3')
  hand.pass(1)
  await world.run(500)
  // Cut before the last card, the app misses the play as well as the end. Otherwise the line goes
  // at the same moment as the play.
  if (isEarlier) {
    network.cut()
    await world.run(200)
  }
  hand.play(2, '♠4 ♠5 ♠6 ♠7 ♠8')
  network.cut()
  await world.run(5000)
  // The hand has cost him 100 coins, so his winnings count from 49,900. At x16 he wins 16 × 500 =
  // 8000 and holds 57,900.
  const won = world.user.profile.beans - (50000 - 100)
  expect([column(world, 'txt_Score')[0], column(world, 'txt_Name')[0]]).toEqual([`${won}`, world.user.profile.nickname])
  expect([column(world, 'txt_Rate')[0], won]).toEqual(['x16', 16 * 500])

  // Coming back a second time must neither bring the end again nor put a start button under the
  // result.
  network.cut()
  await world.run(5000)
  expect([table.ends.length, table.find('btn_start')]).toEqual([1, null])
  await again(world)
  await world.clock.until(() => table.hand.length > 20)
})

test('a chair is not kept for ever for a result that nobody comes for', async () => {
  const world = await lastCard()
  const { id } = world.user
  // Opens the app anew without logging in, so nobody claims the chair. It is still his after 55
  // seconds and free after 65.
  await world.open()
  await world.run(55000)
  expect(world.tableOf(id)).toBeDefined()
  await world.run(10000)
  expect([world.tableOf(id), world.server.complaints]).toEqual([undefined, []])
})

test('the play that ends a hand stays on the table beside the cards that were left', async () => {
  const { table, run } = await lastCard()
  await run(1000)
  const cardsAt = (view: number) =>
    table.find(`comp_cards_${view}.tray`)!.children.filter((card) => card.visible).length
  // The rivals in views 1 and 3 keep their two cards, and view 2 shows the partner's single last
  // card.
  expect([1, 2, 3].map(cardsAt)).toEqual([2, 1, 2])
})

test('no panel lies over the result, whether open before the end of the hand or asked for after it', async () => {
  const { table, screen, clock, run } = await lastCard(async (world) => {
    world.table.press('btn_chat')
    world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity('Task')!.show()
    await world.run(500)
    expect(world.screen.shown).toContain('TaskMainComp')
    // The player is logged in to the lobby again, which makes new activities.
    world.network.cut('ws://127.0.0.1:6004')
    await world.run(3000)
  })
  await clock.until(() => table.ends.length > 0)
  // These two are asked for when the end is known but the result isn't open yet, the gap in which
  // a panel could still slip over it.
  for (const way of ['btn_chat', 'comp_player1.loader_head']) {
    table.press(way)
    await run(300)
  }
  await clock.until(() => table.find('btn_Again') !== null)
  expect(screen.shown).toEqual(['GameRootComp'])
})

test('a room that has no seat for so much wealth says why', async () => {
  const world = await inHall()
  // The same room seats a player with 90,000 coins in the next test.
  world.user.change({ beans: 100001 })
  world.app.plazaCtrl.enterRoom(ROOM.plain, 218, '房间列表')
  await world.run(3000)
  expect(world.screen.message).toBe('落座失败\n您的财富超出房间上限')
})

test('a player is invited upwards twice a day, stays when he is too poor, and moves when he agrees', async () => {
  const world = await inHall()
  const { table, screen, app } = world
  await sitDown(world, ROOM.plain, 90000)
  // The third result of the day comes without an invitation. Refusing one still leads on to the
  // next hand.
  for (const isInvited of [true, true, false]) {
    await toResult(world)
    await again(world)
    expect(screen.message.includes('经典初级场')).toBe(isInvited)
    if (isInvited) await screen.press('btn_refuse')
    expect(table.find('btn_Again')).toBeNull()
  }

  await toResult(world)
  // With too few coins the result stays open, so he can choose again after the message.
  world.user.change({ beans: 999 })
  await world.run(500)
  await again(world)
  expect([!!table.find('btn_Again'), screen.message]).toEqual([true, expect.stringContaining('不足')])
  await screen.press('btn_refuse')

  world.user.change({ beans: 90000 })
  const key = 'AdvanceGuide_21811'
  const storage = app.ServiceCenter.instance.getService('DataStorageService')!
  expect(storage.get(key)).toEqual({
    advanceGuideDate: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
    advanceGuideTimes: 2,
  })
  // The count belongs to its date. With an old date the two invitations are no longer today's, and
  // the next wish brings a new one.
  storage.set(key, { advanceGuideDate: '2020-01-01', advanceGuideTimes: 2 })
  await world.run(500)
  await again(world)
  await screen.press('btn_agree')
  await playUntil(world, () => table.hand.length > 20)
  expect(app.roomCtrl.roomId).toEqual(ROOM.doubling)
})

test('who has grown too rich while he looks at the result moves to a room of the same variant, or stays', async () => {
  const world = await inHall()
  const { table, screen, app } = world
  await sitDown(world)
  await toResult(world)
  // The room has taken him off his chair, and learns of his new coins later than the lobby.
  const { room, guests } = roomTable(world)
  room.standUp(guests.find(({ user }) => user === world.user)!)
  await world.run(500)
  // Keeps the room's messages from the app, so the news of his coins reaches it by way of the
  // lobby alone.
  world.trouble = ({ url, toServer }) => (url.includes('7001') && !toServer ? 'drop' : undefined)
  world.user.change({ beans: 700000 })
  await world.run(500)
  world.trouble = null

  const { theObjectMgr } = await import('../src/net/lobby/model/object-mgr')
  const next = theObjectMgr.getRoom(2180013)!
  // With the fitting room closed he must stay at the result. Once it is open again, the same
  // button takes him there.
  next.maintaining = true
  await again(world)
  expect([screen.toast, !!table.find('btn_Again')]).toEqual(['找不到合适的房间', true])
  next.maintaining = false
  await again(world)
  await playUntil(world, () => table.hand.length > 20)
  expect(app.roomCtrl.roomId).toBe(next.getId())
})

test('a team asks to go on once in five seconds and waits for the answer; the way back leaves team and room', async () => {
  const world = await lastCard(({ app }) => app.plazaCtrl.createTeam())
  const { table, app } = world
  // The player's partner stands in for a mate who is there but doesn't answer.
  const mate = Object.assign(new TeamUser(table.client!.getPlayerWithPos(2)!.dwID), { happyBean: 15000 })
  // The team is given a mate who really sits at the table, because the staged partner has joined
  // no team.
  vi.spyOn(app.mySelf.team!, 'getTeamUserMap').mockReturnValue(new Map([[mate.getId(), mate]]))
  let asked = 0
  app.mvc.on('TeamContinueStart', () => asked++)
  await world.run(2500)
  await again(world)
  // The disabled button prevents a second request while the mate is silent. Five seconds later it
  // can be pressed again.
  expect([asked, table.find('btn_Again')?.enabled, table.find('btn_Change')]).toEqual([1, false, null])
  await world.run(5000)
  expect(table.find('btn_Again')?.enabled).toBe(true)
  table.press('btn_Exit')
  await world.player.reach('hall')
  await world.settle()
  expect(app.mySelf.inTeam).toEqual(false)
})

test('the last hand of a private room counts down to the final standings', async () => {
  const world = await inHall()
  const { table, app } = world
  const standings: HandEnd[] = []
  app.mvc.on('LastRoundGameEndToBoxEnd', (end) => standings.push(end))
  // The room is made for two hands, so the first result offers to go on and the second leads to
  // the standings.
  app.plazaCtrl.createBox(218, 2, '')
  await toResult(world)
  expect([table.text('btn_Again'), table.find('btn_Change')]).toEqual(['继续', null])
  await again(world)
  const last = await toResult(world)
  expect(table.text('btn_Again')).toBe('战绩(25)')
  await world.run(23000)
  // After 23 of the 25 seconds 2 are left. Three more run past zero, and the standings then open
  // by themselves with the end of the last hand.
  expect([table.text('btn_Again'), standings]).toEqual(['战绩(2)', []])
  await world.run(3000)
  expect([table.find('btn_Again'), standings]).toEqual([null, [last]])
})
