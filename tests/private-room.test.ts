/*
 * Runs private rooms from the invitation to the standings, with votes, lost lines and reloads in
 * between. The player acts through the buttons of the client, while the other side is moved on the
 * server: `roomTable` gives the room's table, on which a test asks for a vote, answers it or
 * dismisses the room, and `friendJoins` adds a guest who sends frames. The client names seats by
 * view, counted from the player, and the server by chair. `chairAt` translates, and has to be
 * asked again after seats have changed.
 */
import { expect, test, vi } from 'vitest'
import type { Guest } from '../server/room/guest'
import { u16 } from '../src/net/core/byte-archive'
import { gs_opcodes as op } from '../src/net/defs/gs-opcodes'
import { chairAt, friendJoins, openPrivateRoom, roomTable } from './support/private-table'
import { playUntil } from './support/seated'
import { openList } from './support/watching'
import { openWorld, type World } from './support/world'

async function inPrivateRoom(hands: number, options = ''): Promise<World> {
  const world = await openWorld()
  await world.login()
  await openPrivateRoom(world, hands, options)
  return world
}

/**
 * The limit of 70 seconds outlasts a vote, which runs for about a minute.
 */
const shows = (world: World, name: string) => world.clock.until(() => !!world.screen.find(name), 70000)
const isVoting = (world: World) => world.screen.shown.includes('BoxDissolveComp')
const atMyTurn = (world: World) => playUntil(world, () => world.table.isMyTurn)

/** The names at the table, from the player's own on, with "+" for those who are ready. */
const seats = ({ table }: World) =>
  [0, 1, 2, 3].map(
    (view) => table.text(`comp_player${view}.txt_nickname`) + (table.find(`img_ready_${view}`) ? '+' : ''),
  )

/**
 * The menu is opened only if its exit isn't there yet, since another press on its button could
 * close it. The wording checked here is that of a request for a vote, not of closing the room at
 * once.
 */
async function askToDissolve(world: World): Promise<void> {
  if (!world.table.find('exit')) await world.screen.press('btn_menu')
  await world.run(400)
  await world.screen.press('exit')
  await world.run(400)
  expect(world.screen.message).toBe('是否需要申请解散？')
  await world.screen.press('btn_agree')
}

/**
 * Returns a function that checks the sums in the standings against `totals`. The players' chairs are read at once,
 * because these can change until then.
 */
function sums(world: World, totals: readonly number[]) {
  // The standings list partners together: the player and view 2 first, then views 1 and 3.
  // `totals` is kept as a reference and read only when the returned function runs, so it may
  // change until then.
  const chairs = [chairAt(world, 0), chairAt(world, 2), chairAt(world, 1), chairAt(world, 3)]
  return () =>
    expect([0, 1, 2, 3].map((place) => Number(world.table.text(`player${place}.totalScore`)))).toEqual(
      chairs.map((chair) => totals[chair]),
    )
}

test('a set is played to its end past two refused votes, then another is begun and dissolved', async () => {
  const world = await inPrivateRoom(2)
  const { screen, table } = world
  const room = roomTable(world)
  const copied: string[] = []
  world.app.host.facts.address = 'https://play.example/'
  // `push` returns the new length, which is above 0, so this both records the text and reports
  // success.
  world.app.host.actions.copyText = async (text) => copied.push(text) > 0
  await screen.press('btn_invite')
  const { number } = room.box!
  expect(copied[0]).toContain(`房号:${number} 2局 等你来战！ https://play.example/?boxId=${number}&`)
  expect(screen.toast).toBe('链接已复制，快去发给好友吧')
  // When copying fails, the link has to appear in a message, so that the player can still get at
  // it.
  world.app.host.actions.copyText = async () => false
  await screen.press('btn_invite')
  expect(screen.message).toContain(`https://play.example/?boxId=${number}&`)
  await screen.press('btn_agree')

  // Another player asks to dissolve the room, and the player refuses. Then it is the other way round.
  await atMyTurn(world)
  room.askToDissolve(chairAt(world, 1), '')
  await shows(world, 'disagree')
  // By now the partner has agreed by himself and the count has gone from 60 to 58. Only the
  // player's answer matters from here, and one refusal ends the vote.
  await world.run(2500)
  expect([0, 1, 2].map((view) => screen.text(`player${view}.state`))).toEqual(['等待选择', '申请解散', '同意'])
  expect(screen.text('agree')).toBe('解散(58)')
  await screen.press('disagree')
  await world.settle()
  expect([isVoting(world), screen.toast]).toEqual([false, `玩家${world.app.mySelf.name}不同意解散房间`])
  await askToDissolve(world)
  await world.settle()
  // Whoever asks has agreed already, so he gets no button to agree.
  expect([screen.text('player0.state'), screen.find('agree')]).toEqual(['申请解散', null])
  room.answerVote(chairAt(world, 3), false)
  await world.settle()
  expect(isVoting(world)).toBe(false)

  // A player who has only closed the result can still get ready.
  await playUntil(world, () => table.ends.length)
  await shows(world, 'btn_Again')
  await world.run(500)
  table.press('btn_Exit')
  await shows(world, 'btn_start')
  await screen.press('round_info_comp')
  await world.run(400)
  const mine = String(room.game.totals[chairAt(world, 0)])
  expect(['player0.totalScore', 'txt_BoxId', 'txt_Round'].map(screen.text)).toEqual([mine, String(number), '2局'])
  await screen.press('closeButton')

  // Every way out of the last result leads to the standings.
  const { totals } = room.game
  // `totals` was taken before this last hand and is compared after it, when the set is over.
  await playUntil(world, () => table.ends.length === 2)
  await shows(world, 'btn_Again')
  await world.run(500)
  table.press('btn_Exit')
  await shows(world, 'continue')
  expect(table.ends.map(({ boxEnd }) => boxEnd)).toEqual([false, true])
  sums(world, totals)()
  await world.run(1000)
  table.press('continue')
  expect(['comp_player0.txt_hb', 'round_info_comp'].map(table.text)).toEqual(['0', '0/2局'])
  // The third end belongs to the new set, so the hand after it is number 2 of 2.
  await playUntil(world, () => table.ends.length === 3)
  await atMyTurn(world)
  expect(table.text('round_info_comp')).toBe('2/2局')

  // The chairs are noted before the room is dissolved, and the sums are compared once the
  // standings are there. Nobody refuses, so the vote passes, and the button leads to the hall
  // instead of to another set.
  const expectSums = sums(world, room.game.totals)
  await askToDissolve(world)
  await shows(world, 'continue')
  await world.run(1000)
  expectSums()
  expect([isVoting(world), table.text('continue')]).toEqual([false, '返回大厅'])
  table.press('continue')
  await shows(world, 'btn_Create')
}, 120000)

test('an owner who closes his room just as the hand is dealt asks for a vote instead', async () => {
  const world = await inPrivateRoom(8)
  const { screen, table, network } = world
  table.press('btn_start')
  await screen.press('btn_menu')
  await world.run(200)
  await screen.press('exit')
  await world.run(100)
  expect(screen.message).toBe('确定解散牌桌吗？')
  // The question on the screen is still the one from before the start, which closes the room
  // without a vote. With a delay of one second the answer reaches the server when the hand has
  // been dealt, and there it has to become a request for a vote.
  network.delay = 1000
  await screen.press('btn_agree')
  await world.clock.until(() => isVoting(world), 5000)
  await world.clock.until(() => world.place === 'hall')
})

test.each([
  [
    'somebody refuses',
    async (_: World, friend: Guest) => friend.table!.answerVote(friend.chair, false),
    /^玩家.+不同意解散房间$/,
  ],
  ['the hand is over', (world: World) => playUntil(world, () => world.table.ends.length), /^本局已结束，解散申请失效$/],
])('a player who has closed the window of a vote is told when the vote ends because %s', async (_, happens, words) => {
  const world = await inPrivateRoom(8)
  const friend = friendJoins(world, '小友')
  friend.frame(op.GR_SUB_FRAME_USERREADY)
  await atMyTurn(world)
  // Without a line the friend gives no answer, which keeps the vote open after the others have
  // agreed. He stays among the room's guests, where he is found again by his name.
  friend.loseLine()
  // Wait until the first player has finished. Then the hand ends before the friend's silence counts as an answer.
  await playUntil(world, () => world.table.client!.playerList.some(({ chairData }) => chairData.rank > 0))
  const room = roomTable(world)
  const silent = room.guests.find(({ user }) => user.profile.nickname === '小友')!
  room.askToDissolve(room.guests.find(({ isRobot }) => isRobot)!.chair, '')
  await shows(world, 'disagree')
  await world.screen.press('agree')
  // Closes the window while the vote goes on. The toast is then the only sign of how it ended.
  await world.screen.press('btn_close')
  await happens(world, silent)
  await world.clock.until(() => words.test(world.screen.toast), 5000)
})

test('before the start the seats show who moves, gets ready or loses the line', async () => {
  const world = await inPrivateRoom(8)
  const me = world.app.mySelf.name
  const friend = friendJoins(world, '小友')
  // Each step names the four seats as they must look afterwards. The third shows how views turn
  // with the player: he moves from chair 0 to chair 3, so the friend on chair 2 goes from view 2
  // to view 3, (2 - 3 + 4) % 4. Losing the line costs the friend his "+", and a minute later his
  // seat.
  const steps: [happens: () => void, shown: string[]][] = [
    [() => friend.frame(op.GR_SUB_FRAME_SEAT_EXCHANGE_REQ, u16(2), 0), [me, '', '小友', '']],
    [() => friend.frame(op.GR_SUB_FRAME_USERREADY), [me, '', '小友+', '']],
    [() => world.table.press('comp_player3.img_changeseat'), [me, '', '', '小友+']],
    [friend.loseLine, [me, '', '', '小友']],
    [() => world.clock.advance(60000), [me, '', '', '']],
  ]
  for (const [happens, shown] of steps) {
    happens()
    await world.run(500)
    expect(seats(world)).toEqual(shown)
  }
  const table = roomTable(world)
  table.room.dismiss(table)
  await world.clock.until(() => world.place === 'hall')
  expect(world.screen.toast).toBe('房间已解散')
})

test('a player who comes back to a room that was dissolved meanwhile is told so', async () => {
  const world = await inPrivateRoom(8)
  const table = roomTable(world)
  world.network.cut()
  // The line has to be down before the room is dismissed. The client then learns of it only on its
  // return, by a message instead of a toast.
  await world.run(100)
  table.room.dismiss(table)
  await world.clock.until(() => !!world.screen.message)
  expect(world.screen.message).toBe('房间已解散')
  await world.player.reach('hall')
})

test('a result is shown again after a reload, but not after a lost line once it was closed', async () => {
  const world = await inPrivateRoom(8)
  const friend = friendJoins(world, '小友')
  friend.frame(op.GR_SUB_FRAME_USERREADY)
  await atMyTurn(world)
  friend.loseLine()
  await playUntil(world, () => world.table.ends.length)
  await shows(world, 'btn_Again')
  // The friend leaves after the result has appeared. The reloaded page must still list him, now as
  // 已离开, though the test leaves open in which row.
  friend.frame(op.GR_SUB_FRAME_SAFE_STANDUP)
  // Loads the page anew, so the result can only come from what the server sends, not from the
  // client's memory.
  await world.open()
  await world.player.reach('table')
  await shows(world, 'btn_Again')
  const { table } = world
  const { totals } = roomTable(world).game
  expect([0, 2].map((view) => Number(table.text(`comp_player${view}.txt_hb`)))).toEqual(
    [0, 2].map((view) => totals[chairAt(world, view)]),
  )
  expect([0, 1, 2, 3].map((row) => table.text(`player${row}.txt_Name`))).toContain('已离开')
  await world.run(500)
  table.press('btn_Exit')
  await world.run(1000)
  // This time the page lives on and knows that the result was closed. After the line is back the
  // button to get ready must be there instead.
  world.network.cut()
  await world.run(8000)
  expect([!!table.find('btn_Again'), !!table.find('btn_start')]).toEqual([false, true])
}, 60000)

test('a player who reloads after a set gets its standings, and a friend can then take a chair', async () => {
  // With this seed two neighbours draw the bright cards. They become partners, so the players change seats for a hand.
  const world = await openWorld(1)
  await world.login()
  await openPrivateRoom(world, 1, '', 'GameMode=1')
  const seated = () => [0, 1, 2, 3].map((view) => chairAt(world, view))
  // The set has a single hand, so its first result is also its last. `btn_Again` must put everyone
  // back on the chair with the number of his view at once, without waiting for another hand.
  await playUntil(world, () => world.table.ends.length)
  expect(seated(), 'the bright cards have moved them').not.toEqual([0, 1, 2, 3])
  await shows(world, 'btn_Again')
  await world.run(500)
  world.table.press('btn_Again')
  expect(seated()).toEqual([0, 1, 2, 3])

  await world.open()
  await world.player.reach('table')
  await shows(world, 'continue')
  // The friend arrives while the standings still cover the table. His name has to be at view 1 as
  // soon as they are closed.
  friendJoins(world, '小友')
  await world.run(1000)
  world.table.press('continue')
  expect(seats(world)[1]).toBe('小友')
}, 120000)

test('the owner who was offline for over a minute after a set is in his room again', async () => {
  const world = await inPrivateRoom(1)
  await playUntil(world, () => world.table.ends.length)
  await shows(world, 'btn_Again')
  friendJoins(world, '小友')
  // Each attempt to open a connection is cut. This is set before the line is lost, so that the
  // first attempt to return fails as well, and the 70 seconds pass entirely offline.
  world.trouble = ({ kind }) => (kind === 'open' ? 'cut' : undefined)
  world.network.cut()
  await world.run(70_000)
  world.trouble = null
  await world.player.reach('table')
  await world.run(3000)
  // No message may tell the owner that his room is gone, and he must have a seat in it again.
  expect([world.screen.message, world.app.roomCtrl.self?.inSit()]).toEqual(['', true])
}, 60000)

test('silence in a vote is consent, also at a result, and a vote is shown after a lost line', async () => {
  const world = await inPrivateRoom(8)
  await playUntil(world, () => world.table.ends.length === 2)
  await shows(world, 'btn_Again')
  const room = roomTable(world)
  const asker = chairAt(world, 2)
  room.askToDissolve(asker, '')
  await shows(world, 'agree')
  // A second before the minute is up the vote is still open. Three seconds later the player's
  // silence has counted as consent, and the standings have replaced the result.
  await world.run(59000)
  expect(isVoting(world)).toBe(true)
  await world.run(3000)
  expect([world.table.find('btn_Again'), world.table.text('continue')]).toEqual([null, '返回大厅'])
  world.table.press('btn_Exit')
  await world.clock.until(() => world.place === 'hall')
  await world.run(2000)

  await openPrivateRoom(world)
  await atMyTurn(world)
  // The request is made while the line is down, so the client can't have heard it. The window of
  // the vote has to be built from what the server reports on the return.
  world.network.cut()
  roomTable(world).askToDissolve(chairAt(world, 2), '')
  await shows(world, 'agree')
  await world.run(1000)
  await world.screen.press('agree')
  await world.clock.until(() => world.place === 'hall')
}, 120000)

test.each([
  ['late', 'the standings'],
  ['never', 'the hall'],
])('a room that is dissolved while the result of its hand loads %s leads to %s', async (result) => {
  const world = await inPrivateRoom(8)
  await playUntil(world, () => world.table.ends.length)
  // Lets each download end after 3 seconds, either with success or with a failure. The room is
  // dismissed 2 seconds after the end of the hand, while the result is still loading, and one
  // second later the outcome is known.
  const download = () =>
    new Promise<void>((arrive, fail) => world.clock.setTimeout(result === 'late' ? arrive : fail, 3000))
  world.download = download
  await world.run(2000)
  const room = roomTable(world)
  room.room.dismiss(room)
  await world.run(1000)
  world.download = null
  if (result === 'late') {
    await shows(world, 'continue')
    await world.run(1000)
    world.table.press('btn_Exit')
  }
  await world.clock.until(() => world.place === 'hall')
  // `splice(0)` takes the expected error out and leaves the list empty. The failed download must
  // be the only error of the test.
  if (result === 'never') expect(world.errors.splice(0)).toEqual([expect.stringContaining('"gEnd" is not loaded')])
})

test('a player who dissolves his room after a hand sees the standings, and can replay the hand', async () => {
  const world = await inPrivateRoom(8)
  const { screen, table } = world
  await atMyTurn(world)
  table.press('comp_player0.loader_head')
  await world.run(400)
  // He has no card counter, and isn't sold one because it can't be used in a private room.
  world.user.items.clear()
  // The first item in the list at his own portrait is the card counter. The toast must name the
  // private room as the reason, not the missing item.
  await screen.pick('list', 0)
  expect(screen.toast).toBe('好友房不能使用记牌器')
  world.app.driver.press(screen.top)
  await playUntil(world, () => table.ends.length)
  await shows(world, 'btn_Again')
  await world.run(500)
  table.press('btn_Exit')
  await shows(world, 'btn_start')
  // Between two hands the room ends without another hand being played, yet it reports a second end
  // to the client. The effects that belong to a played hand must not follow from it.
  await askToDissolve(world)
  // No scores float as at the end of a hand, and the menu, from which he asked to dissolve, is closed.
  await world.clock.until(() => table.ends.length === 2)
  await world.run(300)
  expect(['floating_score_0', 'listview'].map((part) => table.find(part))).toEqual([null, null])
  await shows(world, 'continue')
  await world.run(1000)
  table.press('btn_Exit')
  await world.clock.until(() => world.place === 'hall')
  await world.run(2000)
  await openList(world)
  expect([screen.text('text_roomName'), screen.find('text_playMode')]).toEqual(['好友场', null])
  // Opens the replay of the hand from the list, which shows the room's name but no mode of play.
  await screen.press('btn_toGame')
  await world.player.reach('table')
  expect(world.app.roomCtrl.roomId === 2180100).toEqual(false)
}, 120000)

test('a player can get ready after a lost line: before the first hand, at a result and after it', async () => {
  const world = await inPrivateRoom(8)
  const { table } = world
  // Eight seconds are enough for the client to come back. The helper is used in all three states
  // in which a player can get ready.
  const loseLine = async () => {
    world.network.cut()
    await world.run(8000)
  }
  await loseLine()
  table.press('btn_start')
  await playUntil(world, () => table.ends.length)
  await shows(world, 'btn_Again')
  await loseLine()
  const total = roomTable(world).game.totals[chairAt(world, 0)]
  // After the first hand the total is that hand's score alone, so the two can be compared.
  expect(Number(table.text('player0.txt_Score'))).toBe(total)
  table.press('btn_Exit')
  await shows(world, 'btn_start')
  await loseLine()
  await atMyTurn(world)
  // The second hand can only begin if getting ready worked after the last lost line too.
  expect(table.text('round_info_comp')).toEqual('2/8局')
}, 120000)

test('the microphone says that there is no voice chat; in a host that has one it joins and mutes', async () => {
  const world = await inPrivateRoom(8, 'RealTimeVoice=1')
  const { screen, table, app } = world
  await atMyTurn(world)
  await screen.press('btn_Join')
  expect(screen.toast).toBe('当前平台暂不支持语音聊天')

  const sdk = (await import('../src/sdk/core/service')).TOVI.Service.instance()
  vi.spyOn(sdk, 'hasVoiceChat').mockReturnValue(true)
  vi.spyOn(sdk, 'updateVoIPChatMuteConfig').mockImplementation((_config, answer) => answer?.success?.())
  // The first request for the microphone is refused and the later ones are granted. After the
  // refusal the client must not have tried to join.
  vi.spyOn(sdk, 'authorize').mockResolvedValueOnce(false).mockResolvedValue(true)
  const join = vi.spyOn(sdk, 'joinVoiceChat')
  const exit = vi.spyOn(sdk, 'exitVoiceChat')
  await screen.press('btn_Join')
  await world.clock.until(() => screen.toast === '未开启麦克风权限', 8000)
  expect(join).not.toHaveBeenCalled()
  await screen.press('btn_Join')
  // A second press while joining is still under way must not join again: the calls compared at the
  // end contain just one from before the app was hidden.
  await screen.press('btn_Join')
  app.mvc.send('bridge_event_joinVoiceRoomSuccess')
  // The host reports speakers by their open id. Only one that belongs to a player at the table
  // gets a sign, so 'stranger' is ignored.
  table.client!.getPlayerWithPos(1)!.openId = 'right'
  app.mvc.send('bridge_event_voIPChatSpeakersChanged', { openIdList: ['right', 'stranger'] })
  expect([0, 1, 2, 3].filter((view) => table.find(`comp_player${view}.voice_comp`))).toEqual([1])

  await screen.press('btn_Microphone')
  // Hiding the app leaves the voice chat and showing it joins again. The microphone was muted
  // before, so the second call has to carry `muteMicrophone: true` where the first had false.
  app.host.setShown(false)
  expect(exit).toHaveBeenCalledOnce()
  app.host.setShown(true)
  const groupId = expect.stringMatching(`_${roomTable(world).box!.number}$`)
  expect(join.mock.calls).toEqual(
    [false, true].map((muteMicrophone) => [{ groupId, muteConfig: { muteMicrophone, muteEarphone: false } }]),
  )
})
