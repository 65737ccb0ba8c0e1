/*
 * Takes a player and his simulated mate through the life of a team: start, hand, result, another
 * hand, with reloads, cut lines and departures in between. Almost all tests begin with inTeam,
 * which returns one world together with helpers that close over it. press works through buttons by
 * name, and playUntil acts for both sides until a condition holds, while clock.until lets time
 * pass without acting for anybody. What the screen shows is compared with the server's own records
 * of places, teams and beans, because the two can differ while a message is under way.
 */
import { expect, test } from 'vitest'
import { Mate } from './support/mate'
import { openWorld } from './support/world'

/** The player has made a team, and has pressed its start; or his mate has. */
async function inTeam(isCaptain = true, delay = 1) {
  const world = await openWorld()
  await world.useMiniBuild()
  const mate = new Mate(world)
  await world.login()
  const { rooms } = world.server.backend
  const { id } = world.user
  // Asks the server's records and not the app. A player without a place counts as not playing, so
  // this can be polled at any time.
  const isPlaying = () => !!rooms.placeOf(id)?.isPlaying
  const press = async (...names: string[]) => {
    // The mate gets his turn between two waits of a second before each press, so that he can react
    // to the previous button and its effects have time to arrive.
    for (const name of names) {
      await world.run(1000)
      mate.act()
      await world.run(1000)
      await world.screen.press(name)
    }
  }
  const playUntil = async (isDone: () => unknown) => {
    // The condition is tested before anybody acts, so one that already holds costs no time. The
    // guard throws when step is 2001, after 2001 waits of 300 ms, which is about ten minutes on
    // the world's clock.
    for (let step = 0; !isDone(); step++) {
      if (step > 2000) throw new Error(world.describe())
      mate.act()
      // At the table with no hand in play, nothing is done for the player. That leaves the buttons
      // of a result for the test to press.
      if (world.place === 'table' && isPlaying()) world.table.act()
      else if (world.place !== 'table') await world.player.act()
      await world.run(300)
    }
  }
  world.user.change({ beans: 15000 })
  await press('agree_btn', 'btn_game_1', 'btn_return')
  if (isCaptain) await press('btn_game_21')
  // Set once the team is made and before the start, so the preparation runs at the usual speed and
  // the start itself already meets the slow line.
  world.network.delay = delay
  if (isCaptain) await press('btn_Start')
  else mate.lead()
  return { world, mate, press, playUntil, isPlaying }
}

test.each(['captain', 'member'])(
  'a %s who reloads in mid-hand and at a result plays on with his mate',
  async (role) => {
    const { world, mate, press, playUntil, isPlaying } = await inTeam(role === 'captain')
    const { network, server } = world
    const hasResult = () => !!world.screen.find('btn_Again')
    await playUntil(() => world.table.isMyTurn)
    await world.open()
    // Reaching his turn a second time shows that the reopened page has led him back to a table
    // where he can act.
    await playUntil(() => world.table.isMyTurn)
    // What the room says about the end of the hand then arrives when the result is open.
    network.delay = 500
    await playUntil(hasResult)
    // Eight times the delay, so the late message has surely arrived, and it must not have closed
    // the result.
    await world.run(4000)
    expect(hasResult()).toBe(true)
    network.delay = 1
    await playUntil(() => world.screen.shown.includes('TeamInviteComp'))
    await world.run(500)
    await world.screen.press('btn_continue')
    await playUntil(isPlaying)
    await world.run(5000)
    // Five seconds into the next hand neither the invitation nor the result may still lie over the
    // table, and the server must have had nothing to object to.
    expect([world.screen.shown, server.complaints]).toEqual([['GameRootComp'], []])

    await playUntil(hasResult)
    await world.open()
    await world.login()
    mate.closePage()
    // A captain has to start the team again himself. For a member playUntil is enough, since it
    // lets the mate act.
    if (role === 'captain') await press('btn_Start')
    await playUntil(isPlaying)
  },
)

test('friends who both want to go on are not asked by each other', async () => {
  const { world, playUntil, isPlaying } = await inTeam()
  const { screen } = world
  await playUntil(() => screen.find('btn_Again'))
  // His mate reads the result for a while longer.
  await world.run(2000)
  await screen.press('btn_Again')
  let wasAsked = false
  await playUntil(() => {
    // The condition serves as a probe too. It runs before each step, and ||= keeps the first
    // sighting, so an invitation that came and went would still be noticed.
    wasAsked ||= screen.shown.includes('TeamInviteComp')
    return isPlaying()
  })
  expect(wasAsked).toBe(false)
})

test.each([
  ['captain', 'refuses'],
  ['member', 'says nothing'],
])(
  'a %s on a slow line who is asked to play on and %s is not dealt in, unless he agrees the next time',
  async (role, deed) => {
    const { world, mate, playUntil, isPlaying } = await inTeam(role === 'captain')
    const { screen } = world
    const isAsked = () => screen.shown.includes('TeamInviteComp')
    await playUntil(isPlaying)
    world.network.delay = 1000
    // He asks before the room has answered what the player's app says at the end of a hand.
    mate.pause = 1000
    await playUntil(isAsked)
    const { beans } = world.user.profile
    if (deed === 'refuses') await screen.press('btn_refuse')
    // Sixty steps of 300 ms give the mate 18 seconds to begin a hand. Beans that are the same as
    // at the question show that no hand was settled for the player meanwhile.
    for (let step = 0; step < 60; step++) {
      mate.act()
      await world.run(300)
    }
    expect([isPlaying(), world.user.profile.beans]).toEqual([false, beans])
    // An earlier refusal or silence must not stick: asked again, the player agrees and has to be
    // dealt in.
    mate.wantsMore = true
    await playUntil(isAsked)
    await screen.press('btn_continue')
    await playUntil(isPlaying)
  },
)

test.each(['captain', 'member'])(
  'a %s who loses the line at a result is in the hall when it is back, and goes on with his team',
  async (role) => {
    const { world, mate, press, playUntil, isPlaying } = await inTeam(role === 'captain')
    await playUntil(() => world.screen.find('btn_Again'))
    await world.run(1000)
    // No login follows here, in contrast to the tests that reload. The app has to find its own way
    // back to the hall and still know its team there.
    world.network.cut()
    await world.clock.until(() => world.place === 'hall')
    await world.run(2000)
    expect([world.place, world.app.mySelf.inTeam]).toEqual(['hall', true])
    // His mate looks at the result still, and asks from there. A captain leads him back instead.
    if (role === 'captain') await press('btn_Start')
    else mate.closePage()
    await playUntil(() => {
      // The expectation sits inside the polled condition, so it is checked before each step and
      // not merely at the end.
      expect(world.screen.shown).not.toContain('TeamInviteComp')
      return isPlaying()
    })
  },
)

test.each([
  ['reloads', 'agrees'],
  ['loses his line', 'refuses'],
])('when a captain who %s at a result starts again, his mate is asked and %s', async (mishap, answer) => {
  const { world, mate, press, playUntil, isPlaying } = await inTeam()
  // His mate looks at the result until he is asked.
  mate.pause = Number.POSITIVE_INFINITY
  await playUntil(() => world.screen.find('btn_Again'))
  await world.run(1000)
  expect(mate.isAsked).toBe(false)
  if (mishap === 'reloads') await world.open()
  else world.network.cut()
  await world.login()
  await press('btn_Start')
  // Neither side acts while this waits, so the question stays open until mate.answer below settles
  // it.
  await world.clock.until(() => mate.isAsked)
  await world.run(3000)
  const { screen } = world
  expect([screen.text('txt_match_time'), isPlaying()]).toEqual(['等待队友就绪...', false])
  mate.answer(answer === 'agrees')
  if (answer === 'agrees') return playUntil(isPlaying)
  // A refusal has to reach the captain as a message, and his start button has to come back, so
  // that he can try again with the same team.
  await world.clock.until(() => screen.toast === '队友拒绝了继续游戏')
  await world.clock.until(() => !!screen.find('btn_Start'))
  expect(isPlaying()).toBe(false)
})

// The same absence happens twice in each row. Two gaps of 2 seconds are borne and the hand comes;
// with two gaps of 5 seconds the captain is told that his mate has left the table.
test.each([
  [2000, 'plays with him'],
  [5000, 'is told so, and keeps his team'],
])('a captain whose mate is away for %i ms twice just before a hand %s', async (ms, end) => {
  const { world, mate, playUntil, isPlaying } = await inTeam()
  for (const _ of [1, 2]) {
    await world.clock.until(() => {
      // The mate acts just while he has no place. So he is caught as soon as he has sat down, and
      // closes his page before a hand can begin.
      if (!mate.place) mate.act()
      return !!mate.place
    })
    mate.closePage()
    await world.run(ms)
    expect(isPlaying()).toBe(false)
  }
  if (end === 'plays with him') return playUntil(() => isPlaying() && mate.place?.isPlaying)
  await world.clock.until(() => world.screen.toast === '队友已离开牌桌', 1000)
  await world.clock.until(() => !!world.screen.find('btn_Start'))
})

test('who waits at the table is not sent away when his captain starts again from the hall', async () => {
  const { world, mate, playUntil, isPlaying } = await inTeam(false)
  await world.clock.until(() => {
    // The mate stops acting once the player's app holds a room, so that the player goes on to the
    // table while his captain is left behind.
    if (!world.app.logic.holdsRoom) mate.act()
    return world.place === 'table'
  })
  await world.run(6000)
  mate.start()
  await world.run(6000)
  expect(world.place).toBe('table')
  await playUntil(isPlaying)
})

test('who asks for another hand and loses his line is not dealt in when he is back', async () => {
  const { world, mate, playUntil, isPlaying } = await inTeam()
  mate.pause = Number.POSITIVE_INFINITY
  await playUntil(() => world.screen.find('btn_Again'))
  await world.run(1000)
  await world.screen.press('btn_Again')
  await world.clock.until(() => mate.isAsked)
  world.network.cut()
  // The mate agrees after the cut. His yes therefore meets a captain who is not there, and must
  // not start a hand for either of them.
  mate.answer(true)
  for (let step = 0; step < 30; step++) {
    mate.act()
    expect([isPlaying(), !!mate.place?.isPlaying]).toEqual([false, false])
    await world.run(300)
  }
  expect(world.place).toBe('hall')
})

test('a player whose result fails to load is in the hall with his team, not at a table without a button', async () => {
  const { world, playUntil } = await inTeam()
  await playUntil(() => world.table.ends.length)
  // The hook removes itself on its first call, so a single download fails and later ones work
  // again. It is set as soon as the hand has ended, before the result has been loaded.
  world.download = () => {
    world.download = null
    return Promise.reject(new Error('no line'))
  }
  await world.clock.until(() => world.place === 'hall')
  await world.run(2000)
  expect([world.screen.shown, world.app.mySelf.inTeam]).toEqual([['HallMiniMainComp'], true])
  // splice(0) empties the world's list of errors while it hands them over, so the expected error
  // does not stay behind as an unexpected one.
  expect(world.errors.splice(0)).toEqual([expect.stringContaining('"gEnd" is not loaded')])
})

test('a captain who wants to go on after his mate has gone is told so, and keeps his team', async () => {
  const { world, mate, press, playUntil } = await inTeam()
  const { screen } = world
  // Two rounds in one world. First the mate is away but still belongs to the team, then he leaves
  // it. The message is the same, but his name disappears from the team in the second round alone.
  for (const isForGood of [false, true]) {
    await playUntil(() => screen.find('btn_Again'))
    await world.run(1000)
    if (isForGood) mate.leaveTeam()
    else mate.act()
    await world.run(500)
    await screen.press('btn_Again')
    // He reloads his page instead of answering.
    if (!isForGood) mate.closePage()
    await world.clock.until(() => world.place === 'hall', isForGood ? 500 : 6000)
    await world.run(1000)
    expect([screen.toast, !!screen.find('btn_Start'), !screen.find('comp_Member1.txt_Nickname')]).toEqual([
      '队友已离开牌桌',
      true,
      isForGood,
    ])
    // Starts the next hand for the second round, which needs a result of its own.
    if (!isForGood) await press('btn_Start')
  }
})

test('who has closed the page during a hand begins with his next team at a new table', async () => {
  const { world, press, playUntil, isPlaying } = await inTeam()
  await playUntil(isPlaying)
  // A promise that never settles keeps the reopened page loading. The player stays away until the
  // server no longer counts him as playing.
  world.download = () => new Promise(() => {})
  await world.open()
  await world.clock.until(() => !isPlaying(), 600_000)
  world.download = null
  await world.open()
  await world.login()
  await world.run(1000)
  // The team may or may not have outlived the long absence. A new one is made just when it is
  // gone, so the test holds in both cases.
  if (!world.app.mySelf.inTeam) await press('btn_game_21')
  await press('btn_Start')
  // Stops at a new hand or at an ended one, whichever comes first. An entry in ends would mean
  // that he was shown the old hand instead of getting a new table.
  await playUntil(() => isPlaying() || world.table.ends.length > 0)
  expect(world.table.ends).toHaveLength(0)
})

test.each([
  ['because his mate has gone', '', '队友已离开牌桌'],
  ['because he lost his team with his line', 'loses his line', ''],
  ['because he lost his team before a reload', 'reloads', ''],
])('who comes back to the room long after the hand of his team goes to the hall, %s', async (_, mishap, words) => {
  const { world, mate, playUntil, isPlaying } = await inTeam()
  const room = 'ws://127.0.0.1:7001'
  const { teams } = world.server.backend.rooms
  await playUntil(() => world.table.hand.length)
  if (mishap) {
    // The line is cut before the team is dismissed, so the app cannot hear of the dismissal over
    // the old connection and has to find it out later.
    world.network.cut()
    teams.dismiss(teams.of(world.user.id)!)
  }
  if (mishap === 'reloads') {
    await world.open()
    await playUntil(() => world.table.hand.length)
  }
  // New connections to the room are blocked before the present one is cut. In the other order the
  // app could reconnect in between. The lobby has another address and stays within reach.
  world.trouble = ({ kind, url }) => (kind === 'open' && url.startsWith(room) ? 'cut' : undefined)
  world.network.cut(room)
  // Counts just the rounds in which the player is not in a hand. However long the hand lasts,
  // seven rounds of 10 seconds, 70 seconds in all, pass after its end.
  for (let rest = 7; rest > 0; rest -= isPlaying() ? 0 : 1) {
    mate.stay()
    await world.run(10_000)
  }
  world.trouble = null
  await world.player.reach('hall')
  await world.run(500)
  expect([world.screen.toast, !!world.screen.find('btn_Start')]).toEqual([words, !mishap])
})

test("a player whom the operator lets into the teams' room alone plays on there after he has lost his line", async () => {
  const world = await openWorld()
  await world.useMiniBuild()
  await world.login()
  const { app, screen, server, user } = world
  const isPlaying = () => !!server.backend.rooms.placeOf(user.id)?.isPlaying
  user.change({ beans: 15000 })
  // Enters the room directly, with no team made before. The later press of btn_Again must
  // therefore work without one.
  app.plazaCtrl.enterRoom(2180041, 218)
  await world.clock.until(isPlaying)
  await world.run(2000)
  world.network.cut()
  while (!screen.find('btn_Again')) {
    if (world.place === 'table' && isPlaying()) world.table.act()
    await world.run(300)
  }
  await world.run(1000)
  await screen.press('btn_Again')
  await world.clock.until(isPlaying)
})

test.each([
  ['captain', 'reloads', ''],
  ['member', 'loses his line', '您已不在队伍中'],
])('a %s who %s in a hand and has no team any more is dealt no hand with robots', async (role, mishap, words) => {
  const { world, playUntil, isPlaying } = await inTeam(role === 'captain')
  const { user, network, server } = world
  const { teams } = server.backend.rooms
  await playUntil(() => world.table.isMyTurn)
  const team = teams.of(user.id)!
  // The team changes on the server while the line is down, so the app still believes in it until
  // it comes back.
  network.cut()
  if (role === 'captain') teams.dismiss(team)
  else team.leave(user.id)
  // After a lost line the running app has to tell the player itself, so its message is awaited. A
  // reopened page starts anew and is simply played on.
  if (mishap === 'reloads') await world.open()
  else await world.clock.until(() => world.screen.toast === words)
  await playUntil(() => world.screen.find('btn_Again'))
  await world.run(1000)
  await world.screen.press('btn_Again')
  await world.run(5000)
  expect([world.place, isPlaying()]).toEqual(['hall', false])
})

test('a captain whose mate is away is told so when he starts, and starts when his mate is back', async () => {
  const { world, mate, press, playUntil, isPlaying } = await inTeam()
  await playUntil(() => world.screen.find('btn_Again'))
  await world.open()
  await world.login()
  await world.run(1000)
  mate.closePage()
  // The same button gives two answers in turn. The first start fails when a room is chosen; by the
  // second the lobby already says that a member is not ready.
  for (const words of ['组队选房失败', '有队员未准备']) {
    await world.run(1000)
    await world.screen.press('btn_Start')
    await world.clock.until(() => world.screen.toast === words)
  }
  mate.stay()
  await press('btn_Start')
  await playUntil(isPlaying)
})

test.each([
  ['before the lobby sends them off', true, '组队选房失败'],
  ['on the way to the table', false, '队友已离开牌桌'],
])('a captain whose mate leaves %s is told so, and stays with his team', async (_, isEarly, words) => {
  const { world, mate } = await inTeam(true, 300)
  const team = world.server.backend.rooms.teams.of(world.user.id)!
  // With a delay of 300 ms the server has given the team a room before the app can know it.
  // Leaving at once falls into that gap. Leaving 700 ms later comes after the news has arrived,
  // when the captain is on his way.
  await world.clock.until(() => team.roomId > 0)
  if (isEarly) mate.leaveTeam()
  await world.run(700)
  if (!isEarly) mate.leaveTeam()
  await world.clock.until(() => world.screen.toast === words)
  await world.run(5000)
  expect([world.place, !!world.screen.find('btn_Start'), world.app.mySelf.inTeam]).toEqual(['hall', true, true])
})

test.each(['captain', 'member'])(
  'a %s who is ready at the table when his mate leaves the team is not dealt a hand with a robot',
  async (role) => {
    const { world, mate, isPlaying } = await inTeam(role === 'captain')
    // Stops when the server has the player as ready. The mate acts no further than his own place,
    // so the hand is still to come when he leaves.
    await world.clock.until(() => {
      if (!mate.place) mate.act()
      return !!world.server.backend.rooms.placeOf(world.user.id)?.isReady
    })
    mate.leaveTeam()
    await world.run(5000)
    // 15000 is what inTeam gave the player, so the sum also shows that no hand was settled.
    expect([world.place, isPlaying(), world.user.profile.beans]).toEqual(['hall', false, 15000])
  },
)

test('who leaves his team just as its captain starts is not dealt into a hand', async () => {
  const { world, mate } = await inTeam(false)
  const { screen, network, server } = world
  await world.clock.until(() => !!screen.find('btn_return'))
  // Both messages are now 300 ms on their way: the mate starts the team while the player leaves
  // it, and neither side knows of the other's step yet.
  network.delay = 300
  mate.act()
  await screen.press('btn_return')
  // The start did reach the app although the player has left. What counts is that 20 seconds later
  // he has no place in the room.
  await world.clock.until(() => world.app.logic.holdsRoom)
  await world.run(20000)
  expect([world.place, server.backend.rooms.placeOf(world.user.id)]).toEqual(['hall', null])
})
