/*
 * Plays whole scenes in which client sessions talk to the rooms of a test server. A test sends
 * requests, lets `servers.run` deliver messages and pass time, and then checks three sides: what
 * the clients were told, what their own model of the room holds, and what the table's game heard.
 * A request has no effect before the next run, so the order of sends and runs matters. The helpers
 * bring a player to a chair or into a hand, and each test starts with new servers.
 */
import { beforeEach, expect, test } from 'vitest'
import { u16 } from '../../src/net/core/byte-archive'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { MATCHING, PLAIN, type Player, PRIVATE, TestServers } from './test-servers'

/**
 * The first three exclude each other, while `OFFLINE` is a bit added to one of them: `PLAYING |
 * OFFLINE` is 260.
 */
const SIT = 1
const READY = 2
const PLAYING = 4
const OFFLINE = 256
/**
 * The highest 16-bit number, sent as table and chair when the room is to choose both.
 */
const ANY = 65535

let servers: TestServers

beforeEach(() => {
  servers = new TestServers()
})

/** A player who has sat down in a room and opened the table screen. */
function sitting(userId: number, room = PLAIN): Player {
  servers.user(userId)
  const player = servers.enter(userId, room)
  // In a matching room the player asks for a table and waits for others, instead of asking for a
  // chair.
  if (room === MATCHING) player.session.sendMatchTable()
  else player.session.sendSitdown(ANY, ANY)
  // The player must have his table before the next message, because `handle` drops frame requests
  // from a guest without one.
  servers.run()
  player.frame(op.GR_SUB_FRAME_INIT)
  servers.run()
  return player
}

/**
 * In a room where robots fill the other chairs, the player is the last to be ready, so the hand is
 * on when this returns.
 */
function playing(userId: number, room = PLAIN): Player {
  const player = sitting(userId, room)
  player.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run()
  return player
}

/**
 * Robot ids start above 0xf0000000 and count upwards, so they are replaced by a word that doesn't
 * depend on how many were made before.
 */
const chairs = (player: Player) => player.company.map(([id, chair]) => [id! < 1000 ? id : 'robot', chair])
const statuses = (player: Player) => player.company.map(([, , status]) => status)

test('three robots keep a player company, hand after hand', () => {
  const player = playing(1)
  expect(player.told('SitDownResult')).toEqual([[0]])
  expect(chairs(player)).toEqual([
    [1, 0],
    ['robot', 1],
    ['robot', 2],
    ['robot', 3],
  ])
  expect(statuses(player)).toEqual([PLAYING, PLAYING, PLAYING, PLAYING])

  // The player begins with 5000 beans, so a win of 700 must show as 5700 in his client.
  servers.tables[0]!.end(700)
  servers.run()
  expect(player.session.getMyself()).toMatchObject({ happyBean: 5700, winRound: 1 })
  // The robots are ready at once for the next hand, but the player has to say so himself.
  expect(statuses(player)).toEqual([SIT, READY, READY, READY])

  // After a hand the app asks for a table. The player keeps his while its set is on, and gets another one when it is
  // over.
  player.session.sendSitdown(ANY, ANY)
  servers.run()
  expect([player.session.getMyself()?.getTableId(), statuses(player)]).toEqual([0, [SIT, READY, READY, READY]])
  // Round 0 means that the levels were reset, so the set is over and the same request now leads to
  // another table.
  servers.tables[0]!.round = 0
  player.session.sendSitdown(ANY, ANY)
  servers.run()
  expect(player.told('SitDownResult')).toEqual([[0], [0], [0]])
  expect(player.session.getMyself()?.getTableId()).toBe(1)
  // Four users are the player and three new robots. The robots of the table he left are gone from
  // the room.
  expect(player.session.getGameRoom().getGameUserMap().size).toBe(4)
  expect(servers.tables[0]!.heard).toEqual(['closed'])
})

test('nobody at a table has the face of another', () => {
  // Each player gets a table of his own, because the tables before his are already in a hand.
  // Three companions can rule out at most three of the eight robot faces, so a free one is left.
  for (let id = 1; id <= 8; id++) playing(id)
  const faces = servers.tables.map(({ host }) => [0, 1, 2, 3].map((chair) => host.seat(chair)?.user.profile.faceId))
  expect(faces.map((four) => new Set(four).size)).toEqual(Array(8).fill(4))
})

test.each<[name: string, userId: number, room: number, token: string, result: number]>([
  ['a token of another user', 1, PLAIN, 'token2', -1],
  ['a room that there is not', 1, 99, 'token1', -1],
  ['a second room during a hand', 2, MATCHING, 'token2', 16],
])('%s does not open a room', (_name, userId, room, token, result) => {
  servers.user(1)
  // User 2 needs a hand in the first room, or the third case would have no reason to be refused.
  playing(2)
  const player = servers.enter(userId, room, token)
  // The connection itself succeeds in every case, and only the login after it fails.
  expect(player.heard.map(([signal, code]) => [signal, code])).toEqual([
    ['ConnectSuccess', undefined],
    ['LoginError', result],
  ])
})

test('who does not sit at a table, or not on that chair, has no say there', () => {
  const player = playing(1)
  const [table] = servers.tables
  servers.user(2)
  // This user is properly logged in but has no table, so `handle` finds nowhere to pass his
  // messages.
  const other = servers.enter(2, PLAIN)
  other.frame(op.GR_SUB_FRAME_USERREADY)
  other.play(3)
  // He claims the id of the player on chair 0. If the id were enough, his play would be heard as
  // that player's.
  const stranger = servers.enter(1, PLAIN, 'wrong')
  stranger.play(3)
  servers.run()
  expect(table!.heard).toEqual([])

  player.play(3)
  player.session.sendFrameGameMetaData(new Map([['key', 1]]))
  servers.run()
  // The settings travel on the info channel, so the game hears just the play.
  expect(table!.heard).toEqual(['0 sends 3'])
  expect(table!.host.seat(0)?.settings.get('key')).toBe(1)
  expect([player, other].map((one) => one.told('MainGameOpcode').length)).toEqual([1, 0])
})

test('beans that do not fit the room keep a player from its tables', () => {
  servers.user(1, 10)
  const player = servers.enter(1, PLAIN)
  player.session.sendSitdown(ANY, ANY)
  const matching = servers.enter(servers.user(2, 10).id, MATCHING)
  matching.session.sendMatchTable()
  servers.run()
  // The two ways to a table report the same refusal under different signals and codes.
  expect([player.told('SitDownResult'), matching.told('MatchTable')]).toEqual([[[12]], [[1]]])
})

test('who looks for a table at the same time finds the same one; who calls it off finds none', () => {
  const players = [1, 2, 3, 4].map((id) => servers.enter(servers.user(id).id, MATCHING))
  // Player 2 is alone in his team. Player 4 has a mate, without whom no robot sits down with him.
  const { teams } = servers.rooms
  teams.create(servers.accounts.find(2)!)
  teams.create(servers.accounts.find(4)!).members.set(5, servers.user(5))
  // Asking twice doesn't begin a second wait.
  for (const { session } of [...players, ...players]) session.sendMatchTable()
  // This is sent before the server has run, so player 3 withdraws while all are still waiting.
  players[2]!.session.sendCancelMatchTable()
  servers.run()
  // One result each, although everybody asked twice, and none for the player who withdrew.
  expect(players.map((player) => player.told('SitDownResult'))).toEqual([[[0]], [[0]], [], [[0]]])
  expect(chairs(players[0]!)).toEqual([
    [1, 0],
    [2, 1],
    ['robot', 2],
    ['robot', 3],
  ])
  // Player 4 sits alone, since the chairs stay open for his missing mate.
  expect(chairs(players[3]!)).toEqual([[4, 0]])
  expect([players[2]!.session.getMyself()?.inFree(), servers.tables.length]).toEqual([true, 2])
})

test('a chair is kept through a hand for who has lost the line', () => {
  const player = playing(1)
  const [table] = servers.tables
  // The watcher has no chair. He shows what the rest of the room is told about player 1.
  const watcher = servers.enter(servers.user(2).id, PLAIN)
  const seen = () => watcher.session.getGameRoom().findUser(1)?.getStatus()

  player.loseLine()
  servers.run()
  expect(seen()).toBe(PLAYING | OFFLINE)
  const again = servers.enter(1, PLAIN)
  expect([again.session.getMyself()?.getChairId(), statuses(again)[0], seen()]).toEqual([0, PLAYING, PLAYING])
  // Sent before the table screen is open, while `hasView` is still false, so this play must be
  // dropped. Below, the table hears the 4 but not the 3.
  again.play(3)
  again.frame(op.GR_SUB_FRAME_INIT)
  servers.run()
  again.play(4)
  servers.run()
  expect(table!.heard).toEqual(['0 absent', '0 back', '0 sends 4'])

  // He leaves a second time during the same hand. His chair lasts until the hand ends, and then he
  // disappears from the room.
  again.session.close()
  servers.run()
  table!.end(100)
  servers.run()
  expect(seen()).toBeUndefined()
  expect(watcher.session.getGameRoom().getGameUserMap().size).toBe(1)
  // The 100 beans are paid although he was away: 5000 + 100.
  expect(servers.accounts.find(1)?.profile.beans).toBe(5100)
})

test('a login elsewhere takes the chair over', () => {
  const player = playing(1)
  const again = servers.enter(1, PLAIN)
  expect(player.told('LoginOtherWhere')).toHaveLength(1)
  expect(statuses(again)[0]).toBe(PLAYING)
  // The new line replaces the old one without a gap, so the table hears neither "absent" nor
  // "back".
  expect(servers.tables[0]!.heard).toEqual([])
})

test('standing up is answered between hands and ignored during one', () => {
  const player = playing(1)
  player.frame(op.GR_SUB_FRAME_SAFE_STANDUP)
  servers.run()
  // One frame message has already come while he sat down, so 1 means no answer here, and the 2
  // below means one answer.
  expect(player.told('MainFrameOpcode')).toHaveLength(1)
  expect(servers.tables[0]!.heard).toEqual([])

  const other = sitting(2)
  other.frame(op.GR_SUB_FRAME_SAFE_STANDUP)
  servers.run()
  expect(other.told('MainFrameOpcode')).toHaveLength(2)
  expect(other.session.getMyself()?.inFree()).toBe(true)
})

const OPTIONS = 'GameMode=0,cycleDissmissBox=10,promotionLevel=4,showCardsCount=7,tuoGuanTime=30,playWithJinGong=0'

/** A private table with its owner, 1, and a friend, 2. */
function privateTable(): Player[] {
  // The box comes first, because its number is what the owner creates the table with and what the
  // friend joins by.
  const box = servers.rooms.openBox(servers.user(1), 218)!
  const players = [servers.enter(1, PRIVATE), servers.enter(servers.user(2).id, PRIVATE)]
  players[0]!.session.sendCreateBox(box.number, 1, 10, 0, 0, OPTIONS, 0, true, 'OpenLiPai=0', true)
  servers.run(50)
  players[1]!.session.sendJoinBox(box.number)
  servers.run(50)
  // Both must open the table screen, or they would get none of the table's messages.
  for (const player of players) player.frame(op.GR_SUB_FRAME_INIT)
  servers.run(50)
  return players
}

test('no private table says so much that a newcomer misses the list of tables', () => {
  const create = (userId: number, length: number) => {
    const box = servers.rooms.openBox(servers.user(userId), 218)!
    const owner = servers.enter(userId, PRIVATE)
    owner.session.sendCreateBox(box.number, 1, 10, 0, 0, OPTIONS, 0, true, '长'.repeat(length))
    servers.run(50)
    return owner.told('UserCreateBox')
  }
  // The two long texts are refused with -1. The third table then gets id 0, so the refused ones
  // have used up no table.
  expect([create(1, 20000), create(2, 20000), create(3, 256)]).toEqual([[[-1]], [[-1]], [[0]]])
  const newcomer = servers.enter(servers.user(4).id, PRIVATE)
  expect(newcomer.session.getGameRoom().getTable(0)?.getBoxCreateOption()).toHaveLength(256)
  expect(servers.log).toEqual([])
})

test('friends meet at a private table and end it together', () => {
  const [owner, friend] = privateTable() as [Player, Player]
  const [game] = servers.tables
  expect([owner.told('UserCreateBox'), owner.told('SitDownResult'), friend.told('UserJoinBox')]).toEqual([
    [[0]],
    [[0]],
    [[0]],
  ])
  const table = friend.session.getMyself()?.getTable()
  // The clients see the additional options, not the long `OPTIONS` string, which is turned into
  // the rules checked below.
  expect([table?.getOwnerChairId(), table?.getMinRound(), table?.getBoxCreateOption()]).toEqual([0, 10, 'OpenLiPai=0'])
  // Both test clients come from the same address, so the report puts chairs 0 and 1 in one group.
  // The last report counts, because an earlier one may list fewer players.
  expect(owner.told('InfoIPReport').at(-1)).toEqual([[{ IP: '127.0.0.1', userCount: 2, chairIds: [0, 1] }]])
  expect(game!.host.rules.box).toMatchObject({ ownerId: 1, goalLevel: 10, hands: 0, promotionLevel: 4, tribute: false })

  friend.frame(op.GR_SUB_FRAME_SEAT_EXCHANGE_REQ, u16(3), 0)
  servers.run(50)
  expect(chairs(owner)).toEqual([
    [1, 0],
    [2, 3],
  ])
  // The friend doesn't own the table, so this must change nothing. At the end he has been told
  // `UserDismissBox` just once, for the vote.
  friend.session.sendDismissBox()
  // Robots come only when all who sit at the table are ready.
  owner.frame(op.GR_SUB_FRAME_USERREADY)
  // Five seconds pass with only the owner ready, and no robot sits down.
  servers.run(5000)
  expect(chairs(owner)).toHaveLength(2)
  friend.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run(1000)
  expect(game!.round).toBe(1)
  // During a hand the chairs are fixed, so the friend must still be on chair 3 afterwards.
  friend.frame(op.GR_SUB_FRAME_SEAT_EXCHANGE_REQ, u16(1), 0)
  servers.run()
  expect(chairs(owner)).toContainEqual([2, 3])

  owner.frame(op.GR_SUB_FRAME_STANDUP_REQ, '散了吧')
  servers.run()
  // The first value is the chair of the player who answers. One refusal ends this vote, so the
  // friend can begin another below.
  friend.frame(op.GR_SUB_FRAME_STANDUP_ANS, u16(3), false)
  servers.run()
  expect(game!.heard).toEqual([])
  friend.frame(op.GR_SUB_FRAME_STANDUP_REQ, '散了吧')
  servers.run()
  owner.frame(op.GR_SUB_FRAME_STANDUP_ANS, u16(0), true)
  servers.run()
  // The game must hear of the vote first, because it sends the result of the hands so far before
  // it is closed.
  expect(game!.heard).toEqual(['dissolved', 'closed'])
  expect([owner, friend].map((player) => player.told('UserDismissBox'))).toEqual([[[0]], [[0]]])
  // The two people stay in the room without a table, while the robots are gone.
  expect(owner.session.getGameRoom().getGameUserMap().size).toBe(2)
  expect(servers.rooms.findBox(game!.host.rules.box!.number)).toBeNull()
})

test('a private table waits for who has lost the line', () => {
  const [owner, friend] = privateTable() as [Player, Player]
  owner.loseLine()
  servers.run()
  // Between hands a private table keeps the chair too: the status is 1 + 256, not an empty place.
  expect(statuses(friend)).toEqual([SIT | OFFLINE, SIT])
  expect(servers.rooms.placeOf(1)).toMatchObject({ roomId: PRIVATE, isPlaying: false })
  expect(statuses(servers.enter(1, PRIVATE)).slice(0, 2)).toEqual([SIT, SIT])
})

test('after a set the chair of a host who has gone is kept for a minute, and the others go on', () => {
  const [owner, friend] = privateTable() as [Player, Player]
  const game = servers.tables[0]!
  for (const player of [owner, friend]) player.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run(1000)
  game.end(0)
  // Set after the hand has ended, this makes the table look as if its whole set were over.
  game.round = 0
  servers.run()
  owner.loseLine()
  friend.frame(op.GR_SUB_FRAME_USERREADY)
  // After 59 seconds the owner's chair is still kept, so the friend waits although he is ready.
  // Two seconds later the minute is over, the chair can be filled, and the hand begins.
  servers.run(59_000)
  expect(game.isPlaying).toBe(false)
  servers.run(2000)
  expect(game.isPlaying).toBe(true)
})

test('who comes back to a vote has his whole minute to answer it', () => {
  const [owner, friend] = privateTable() as [Player, Player]
  const game = servers.tables[0]!
  for (const player of [owner, friend]) player.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run(1000)
  owner.frame(op.GR_SUB_FRAME_STANDUP_REQ, '散了吧')
  friend.loseLine()
  // Forty seconds of the vote pass while the friend is away. If they counted, the vote would end
  // about 20 seconds after his return.
  servers.run(40_000)
  servers.enter(2, PRIVATE).frame(op.GR_SUB_FRAME_INIT)
  // The vote is now 100 seconds old, but the friend has been back for only 60. Within the next 6
  // seconds his silence counts as consent.
  servers.run(60_000)
  expect(game.heard).not.toContain('dissolved')
  servers.run(6000)
  expect(game.heard).toContain('dissolved')
})

test('a vote ends with the hand in which it began', () => {
  const players = privateTable()
  const game = servers.tables[0]!
  for (const player of players) player.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run(1000)
  players[0]!.frame(op.GR_SUB_FRAME_STANDUP_REQ, '散了吧')
  servers.run()
  game.end(0)
  // Longer than the minute for an answer, so a vote that had outlived its hand would have
  // dissolved the table by now.
  servers.run(70000)
  expect(game.heard).toEqual([])
})

test('things are thrown only by who has them', () => {
  const player = sitting(1)
  const user = servers.accounts.find(1)!
  // He owns one piece of item 1011, and a voucher that is good for two of item 1012.
  user.give(1011)
  user.vouchers.set('v', { itemId: 1012, count: 2 })
  const robot = player.company[1]![0]!
  // Frame messages from sitting down are counted first, so that `results` can leave them out.
  const before = player.told('MainFrameOpcode').length
  const results = () => {
    servers.run()
    // The first byte of each answer is its result: 0 for done, 2 for refused.
    return player
      .told('MainFrameOpcode')
      .slice(before)
      .map(([packet]) => (packet as { str(): Uint8Array }).str()[0])
  }
  // The first throw uses up the single item, so the second is refused.
  for (let i = 0; i < 2; i++) player.frame(op.GR_SUB_FRAME_USE_INTERACTIVE_ITEM, 1011, robot, false)
  // The voucher falls from 2 to 1, then a use of 2 is refused. The last use succeeds, which shows
  // that a refusal takes nothing off.
  for (const count of [1, 2, 1])
    player.frame(op.GR_SUB_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER, 1012, robot, 60390, 'v', count)
  expect(results()).toEqual([0, 2, 0, 2, 0])
})

test('a team sits down as partners when both have come', () => {
  const team = servers.rooms.teams.create(servers.user(1))
  team.members.set(2, servers.user(2))
  const captain = servers.enter(1, PLAIN)
  captain.session.sendCheckPlazaStatus(0)
  servers.run()
  // The captain gets no chair while his friend is missing, although the room has space.
  expect(captain.told('SitDownResult')).toEqual([])
  const friend = servers.enter(2, PLAIN)
  friend.session.sendCheckPlazaStatus(0)
  servers.run()
  // Chairs 0 and 2 are opposite each other, which makes the two partners. Robots take the chairs
  // between them.
  expect(chairs(captain)).toEqual([
    [1, 0],
    ['robot', 1],
    [2, 2],
    ['robot', 3],
  ])
  // The captain's app says again that he is ready when it hears that his friend is.
  captain.session.sendCheckPlazaStatus(0)
  for (const player of [captain, friend]) player.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run()
  servers.tables[0]!.end(0)
  friend.session.sendCheckPlazaStatus(0)
  servers.run()
  // Each hears this once in the whole test, although four checks were sent.
  expect([captain, friend].map((player) => player.told('UserPlazaTeamCheckOver'))).toEqual([[[0]], [[0]]])
})

test('a flood ends its line before the others are far behind; a quick player keeps his', () => {
  const player = playing(1)
  const { heard } = servers.tables[0]!
  // Ten plays a second for 30 seconds: quick, but every one must arrive.
  for (let i = 0; i < 300; i++) {
    player.play(3)
    servers.run(100)
  }
  // `splice(0)` returns the plays and empties the table's own list in place, so the flood below is
  // counted from zero.
  expect(heard.splice(0)).toHaveLength(300)
  // All 900 are sent before the server runs once, so they arrive together.
  for (let i = 0; i < 900; i++) player.play(3)
  servers.run()
  // At most 100 plays get through. The last entry is the absence, because the line was ended
  // during a hand.
  expect([heard.length <= 101, heard.at(-1)]).toEqual([true, '0 absent'])
})

test('no request can do harm', () => {
  // The three senders stand for the three situations of a guest: in a hand, at a table, and in the
  // room without a table.
  const player = playing(1)
  const other = sitting(2)
  for (const { session } of [player, other, servers.enter(servers.user(3).id, PLAIN)])
    for (const main of [op.GR_MDM_USER, op.GR_MDM_INFO, op.GR_MDM_FRAME, op.GR_MDM_GAME])
      servers.scribble(session, main, [op.GR_SUB_USER_LOGOUT])
  expect(servers.log).toEqual([])
  // The player in the hand must have kept both his place in it and his connection.
  expect([statuses(player)[0], player.session.isConnected()]).toEqual([PLAYING, true])
})
