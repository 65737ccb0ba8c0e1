/*
 * Feeds raw server messages to a `RoomSession` and checks three results: the packets that it
 * sends, the signals that it fires and the room model that it keeps. A `TestRoom` is already
 * connected when a test gets it, and `login()` plays a successful login and returns the user
 * himself. Messages given through `user`, `info` or `tell` have taken effect when the call
 * returns, while those given to `peer.send` wait until `update` handles them, one packet per step.
 * `heard` grows from the connection onwards, but `sent()` gives only what went out since it was
 * last called, so the order of calls within a test matters.
 */
import { expect, test } from 'vitest'
import { f64, i8, i64, u8, u16, u32 } from '../core/byte-archive'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { ItemDef } from '../defs/item-def'
import { gameUserFields } from './model/game-user-fields'
import type { RoomSession } from './room-session'
import { comes, FREE, listen, TestRoom, typed } from './test-room'

/**
 * Strings become their bare UTF-8 bytes, with no length and no terminator, so an expected body has
 * to spell out each length itself. Hex text makes bodies easy to compare and to read when they
 * differ.
 */
const hex = (...parts: (Uint8Array | string)[]) =>
  Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part) : part))).toString('hex')

test('a login ends with the room as the server describes it', () => {
  const room = new TestRoom()
  room.session.sendOAuthTokenLogin(1, 'key', '', '', 9)
  // The 3 is the byte length of 'key', which goes before the text.
  const body = hex(u32(1), u32(3), 'key', u32(0), u32(0), u32(9))
  expect(room.sent()).toEqual([[op.GR_MDM_USER, op.GR_SUB_USER_LOGIN_OAUTH_TOKEN, 1, body]])

  // A refused login must leave the session without a user of its own, yet still able to log in on
  // the same connection, as the next step does.
  room.user(op.GR_SUB_R_USER_LOGIN, 4)
  expect(room.session.getMyself()).toBeNull()
  const me = room.login()

  // The signals are in strict order: the user himself comes before the others, and the two init
  // signals follow only when everybody has come.
  expect(room.heard).toEqual([
    ['ConnectSuccess'],
    ['LoginError', 4, ''],
    ['LoginSuccess'],
    ['UserCome', '#1'],
    ['UserCome', '#5'],
    ['InfoInitFinished'],
    ['InfoInitReFinished'],
  ])
  expect([me.getName(), me.getTableId(), me.getChairId()]).toEqual(['me', 2, 1])
  expect(room.room.getTableCount()).toBe(3)
  expect(room.room.getWelcomeMsg()).toBe('欢迎')
  expect(room.room.getTable(2)?.getChair(3)?.getNickName()).toBe('小五')
})

test('each request has its body and its request id', () => {
  const room = new TestRoom()
  const { session } = room
  const cases: [(s: RoomSession) => void, sub: number, id: number, body: string][] = [
    [(s) => s.sendUserInvite(3, 42), op.GR_SUB_USER_INVITE, 1, hex(u32(42), u16(3))],
    [
      (s) => s.sendCurrencyExchange(false, 100),
      op.GR_SUB_USER_GAME_CURRENCY_EXCHANGE,
      0,
      hex(u32(1), u32(0), u32(100)),
    ],
    [(s) => s.sendUseItem(ItemDef.ITEM_ID_CLEAR_NEG_SCORE), op.GR_SUB_USER_CLEARNEGGAMESCORE, 1, hex(u32(13))],
    [
      (s) => s.sendCreateBox(8, 1, 4),
      op.GR_SUB_USER_CREATE_BOX,
      0,
      hex(u32(8), u32(1), u16(4), u8(0), u32(0), u16(0), u8(1), u32(0), u8(0)),
    ],
    [(s) => s.sendSitdown(FREE, FREE), op.GR_SUB_USER_SITDOWN, 7, hex(u16(FREE), u16(FREE), u8(0))],
    [(s) => s.sendDepositWealth(5), op.GR_SUB_USER_DEPOSIT_BANK_WEALTH, 1, hex(u32(5))],
    // This server is too old to verify a withdrawal by SMS, so the client asks to verify by password.
    [
      (s) => s.sendWithdrawWealth('a', 5, 1),
      op.GR_SUB_USER_WITHDRAW_BANK_WEALTH,
      1,
      hex(u32(32), '0cc175b9c0f1b6a831c399e269772661', u32(5), u8(0), u32(0)),
    ],
  ]
  // Only the sitdown request is expected to carry this 7; the others have a fixed 0 or 1. All
  // cases share one session, so the requests before the sitdown must not use the id up.
  session.setSendRequestId(7)
  for (const [send, sub, id, body] of cases) {
    send(session)
    expect(room.sent()).toEqual([[op.GR_MDM_USER, sub, id, body]])
  }

  session.sendFrameGameMetaData(
    new Map<string, string | number>([
      ['a', 1],
      ['b', 1.5],
      ['c', 'x'],
    ]),
  )
  const one = u32(1)
  // Each entry is the key's length, the key, a type code and the value: code 0 for the whole
  // number, 1 for the fraction as a double, 2 for text with its own length. `one` therefore serves
  // as a length and also as the value of 'a'.
  const entries = hex(u16(3), one, 'a', u8(0), one, one, 'b', u8(1), f64(1.5), one, 'c', u8(2), one, 'x')
  expect(room.sent()).toEqual([[op.GR_MDM_INFO, op.GR_SUB_INFO_GAME_METADATA, 0, entries]])

  session.sendUseItem(ItemDef.ITEM_ID_SPEAKER)
  session.sendMatchTable()
  session.sendQuitGameParty()
  expect(room.sent()).toEqual([])
  expect(() => session.sendLogin()).toThrow('can not login without parameters.')
})

test('a status message moves a user between seats and keeps what he did before', () => {
  // `tell` is the table, chair and status that the server sends; `ends` is the same three as the
  // model then holds them, plus the last status. The user starts at table 2, chair 1, with status
  // 1. That 1 is kept as last status when he stays on his chair or leaves the table, but a new
  // seat starts with 0.
  const cases = {
    'to another chair': { tell: [2, 2, 2], ends: [2, 2, 2, 0] },
    'to another table': { tell: [0, 0, 4], ends: [0, 0, 4, 0] },
    'away from the table': { tell: [FREE, FREE, 256], ends: [FREE, FREE, 0, 1] },
    'on the same chair': { tell: [2, 1, 4], ends: [2, 1, 4, 1] },
    'to look on': { tell: [0, 3, 3], ends: [0, 3, 3, 0] },
  }
  for (const [name, { tell, ends }] of Object.entries(cases)) {
    // Every case needs a fresh room, because its result depends on the seat and status from the
    // login.
    const room = new TestRoom()
    const me = room.login()
    room.status(1, ...(tell as [number, number, number]))
    expect([me.getTableId(), me.getChairId(), me.getStatus(), me.getLastStatus()], name).toEqual(ends)
    expect(room.heard.at(-1)).toEqual(['UserStatusUpdated', '#1'])
    // Two cases end at table 0, but only the one with status 3 adds an onlooker; status 4 makes
    // him a player there.
    expect(room.room.getTable(0)?.getLookerCount()).toBe(name === 'to look on' ? 1 : 0)
  }
})

test('an update finds its user behind one that the room does not hold', () => {
  const room = new TestRoom()
  room.login()
  // A record doesn't tell its length, so the fields of the unknown user 99 must still be read to
  // find where the record of user 5 begins.
  const updates = [99, typed(gameUserFields, { 3: '谁', 13: 7 }), 5, typed(gameUserFields, { 13: 1000 })]
  room.user(op.GR_SUB_R_USER_UPDATE, u16(2), ...updates)
  expect(room.heard.at(-1)).toEqual(['UserUpdated', '#5'])
  expect(room.room.findUser(5)?.getWealth()).toBe(1000)
  // The mark of a changed field lasts only while the update is being signalled, so it is already
  // cleared here.
  expect(room.room.findUser(5)?.isFieldUpdate(13)).toBe(false)

  // The type of field 80 is unknown, so the client can't find the record that follows this field.
  const unreadable = [u16(3), u32(0), u32(0), u32(1 << 16)]
  // The three words of 32 bits say which fields follow: bit 16 of the third word is field 2 * 32 +
  // 16 = 80. User 6 is still added, but reading stops there, so user 7 never comes.
  room.user(op.GR_SUB_R_USER_COME_EX, u16(2), 6, u16(0), u16(0), 1, ...unreadable, ...comes(7, 0, 1, 1))
  expect([...room.room.getGameUserMap().keys()]).toEqual([1, 5, 6])
})

test('who connects again finds the others at the new tables', () => {
  const room = new TestRoom()
  const before = room.login()
  // The connection ends while two messages are waiting. When the client connects again, the second message is still
  // waiting.
  room.peer.send(op.GR_MDM_USER, op.GR_SUB_R_USER_LOOKON, [0])
  room.peer.send(op.GR_MDM_USER, op.GR_SUB_R_USER_LOGINOTHERWHERE)
  room.peer.close()
  // One step handles one packet, so the look-on result is heard and the other message stays in the
  // queue.
  room.session.update(0)
  room.connect()
  // `connect` empties the queue before it signals the reset, so the waiting message is never
  // heard. Otherwise it would act on the new connection.
  expect(room.heard.slice(-3)).toEqual([['LookonResult', 0], ['Reset'], ['ConnectSuccess']])

  const me = room.login()
  // The model is built anew after a reconnect, so a user object held from before no longer belongs
  // to the room.
  expect(me).not.toBe(before)
  expect(
    me
      .getTable()
      ?.findAllUser()
      .map((user) => user.getId()),
  ).toEqual([1, 5])
})

test('players leave the table of a private room when it closes, and not when it refuses to', () => {
  const room = new TestRoom()
  const table = room.login().getTable()!
  for (const [result, players] of [
    [4, 2],
    [0, 0],
  ]) {
    // The refusal, 4, has to come first: once the result 0 has emptied the table, it couldn't show
    // that the players stay.
    room.user(op.GR_SUB_R_USER_DISMISS_BOX, i8(result!))
    expect([room.heard.at(-1), table.getPlayerCount()]).toEqual([['UserDismissBox', result], players])
  }
})

test('closing leaves the table first', () => {
  const room = new TestRoom()
  room.login()
  // Being kicked out makes the session close itself. `close` sends the stand-up while the
  // connection is still open, because the user still has a seat.
  room.user(op.GR_SUB_R_USER_KICKEDOUTROOM, u8(2), '再见')
  expect(room.sent()).toEqual([[op.GR_MDM_FRAME, op.GR_SUB_FRAME_FORCESTANDUP, 1, '']])
  expect(room.heard.at(-1)).toEqual(['KickedOutRoom', 2, '再见'])
  expect(room.session.isClosed()).toBe(true)
  expect(room.session.isInitFinished()).toBe(false)
})

test('time passes only as far as the owner says', () => {
  const room = new TestRoom()
  const { session } = room
  room.login()
  room.tell(op.GR_MDM_SYSTEM, op.GR_SUB_R_SYS_SERVER, i64(1000))
  // 1500 ms advance the clock by one whole second and leave 500 over. The next 600 make 1100, so
  // it advances once more and 100 are left.
  session.update(1500)
  expect(room.room.getServerTime()).toBe(1001)
  session.update(600)
  expect(session.getServerTime()).toBe(1002)

  const heard = listen(session)
  session.sendLoginBank('a', 0)
  session.sendDepositWealth(1)
  session.setSendRequestId(3)
  // Pending speed tests are kept by request id, so one id holds at most one test. Of these two
  // requests, only the one for user 5 times out.
  session.sendGetNetSpeed(1)
  session.sendGetNetSpeed(5)
  session.update(0)
  // A test waits 3000 ms: after 2999 there is 1 left, and the next step of 1 ms ends it, because
  // time left equal to the step counts as run out.
  session.update(2999)
  expect(heard).toEqual([])
  session.update(1)
  expect(heard.splice(0)).toEqual([['NetSpeedTestTimeout', '#5']])
  room.user(op.GR_SUB_R_USER_LOGIN_BANK, 0, 5, 'token')
  // The remaining request runs out and is signalled once, since a timer that has passed is skipped
  // in later steps.
  session.update(12000)
  session.update(12000)
  expect(heard).toEqual([
    ['LoginBank', 0, 5],
    ['RequsetTimeOut', 2],
  ])
  expect(session.m_bankAccessToken).toBe('token')
})

test('a match room fills its match', () => {
  const room = new TestRoom()
  room.login()
  const head = [77, '海选', u16(3), u16(1), 50, u16(1), 60, u8(1), 300, u16(2), i64(5000)]
  const stages = [u8(2), u16(1), 600, u16(3), 300]
  const instances = [1, u8(255), 0, 0, u8(255), 0]
  const times = [31, 20, i64(6000), i64(7000)]
  const modes = [u8(2), u16(0), 0, 8, u16(0), 0, 4]
  // Values on the wire have no names, so this order is the format. A field read with the wrong
  // width shifts all that follow, which is why the checks include values from the very end, such
  // as the rank 10.
  const match = [...head, ...stages, 1, 30, ...instances, ...times, ...modes, 0, 0, u16(2)]
  const party = [u16(0), 5]
  const team = [16, u16(1), 91, 92]
  const options = GameDefine.ROOM_OPT_PLAY_IN_GAMEPARTY
  room.option(GameDefine.ST_MATCH, options, ...match, ...party, ...team, u16(1), '新手', 10)

  const { room: model } = room
  const held = model.getMatch()!
  expect([held.getId(), held.getName(), held.getReward(0), held.getInstanceCount()]).toEqual([77, '海选', 30, 2])
  expect([held.getTeamOfficialMatcherCount(), held.getTeamReward(0), held.getTopVisibleRank()]).toEqual([16, 91, 10])
  expect([model.getMaxGamePartyMember(), model.getTableFilterText(0)]).toEqual([1, '新手'])

  const instance = held.getInstance(1)!
  room.info(op.GR_SUB_R_INFO_UPDATE_MATCH_STATUS, u16(1), 3, u8(0), i64(8000))
  expect([instance.getMatchingStageBeginTime(), instance.getMatchStageEndTime()]).toEqual([8000, 8900])
  // With 255 in place of stage 0, the time sets the begin of the match stage, and the matching
  // begin of 8000 must survive.
  room.info(op.GR_SUB_R_INFO_UPDATE_MATCH_STATUS, u16(1), 3, u8(255), i64(500))
  expect([instance.getMatchingStageBeginTime(), instance.getMatchStageBeginTime()]).toEqual([8000, 500])

  // The first record is for a match instance that doesn't exist, the other record for the second match instance.
  const lost = [u16(1), 1, u16(4), 12]
  // The 14 is the byte length of the rest of a record: 2 for the instance's index and 12 for
  // `lost` (2 + 4 + 2 + 4).
  room.info(op.GR_SUB_R_INFO_MATCH_INST_UPDATE, u16(2), u16(14), u16(9), ...lost, u16(14), u16(1), ...lost)
  expect(instance.getLoseScore()).toBe(12)
  expect(room.heard.filter(([name]) => name === 'MatchInstanceUpdated')).toHaveLength(1)
})

test('parties, quests and equip slots follow their records', () => {
  const room = new TestRoom()
  const me = room.login()
  // The 20 counts the bytes after it: 4 + 4 + 2 + 4 + 2 + 4. Bit 3 marks the only field sent,
  // whose four bytes hold 1.
  const party = (id: number) => [u16(20), id, 0, u16(1), 1 << 3, u16(4), 1]
  room.info(op.GR_SUB_R_INFO_GAMEPARTY_CREATE, u16(2), ...party(3), ...party(4))
  // Field 40 puts the user into party 4, so party 3 stays empty.
  room.user(op.GR_SUB_R_USER_UPDATE, u16(1), 1, typed(gameUserFields, { 40: 4 }))
  expect(me.isGamePartyCreator()).toBe(true)
  expect(room.room.findGameParty(3)?.getUserCount()).toBe(0)
  room.info(op.GR_SUB_R_INFO_GAMEPARTY_DESTORY, 3)
  expect([...room.room.getGamePartiesMap().keys()]).toEqual([4])

  const heard = listen(room.session)
  const quest = (sub: number, ...body: unknown[]) => room.tell(op.GR_MDM_QUEST, sub, ...body)
  quest(op.GR_SUB_R_QUEST_UPDATE_PROGRESS, 8, 1, u8(2), u16(4), u16(5))
  // Two counts are announced but only one follows. The signal then reports none, and the 5 from
  // the message before is gone.
  quest(op.GR_SUB_R_QUEST_UPDATE_PROGRESS, 8, 2, u8(2), u16(4))
  expect(me.findQuest(8)?.getEventCount(1)).toBe(0)
  // After the 16-bit counts, the same counts may follow in 32 bits, and these win: 70000 doesn't
  // fit into 16 bits.
  quest(op.GR_SUB_R_QUEST_UPDATE_PROGRESS, 8, 1, u8(2), u16(4), u16(5), 4, 70000)
  expect(me.findQuest(8)?.getEventCount(1)).toBe(70000)
  quest(op.GR_SUB_R_QUEST_UPDATE_PROGRESS2, 9, u16(1), 1, u16(4), 2)
  quest(op.GR_SUB_R_QUEST_CREATE_PROGRESS, u16(0))
  expect(heard).toEqual([
    ['SubUpdateQuestProgress', 8, 1, 2, [4, 5]],
    ['SubUpdateQuestProgress', 8, 2, 0, []],
    ['SubUpdateQuestProgress', 8, 1, 2, [4, 70000]],
    ['SubUpdateQuestProgress2', 9, true],
    ['SubCreateQuestProgress'],
  ])
  expect(me.findQuest(9)?.isComplete()).toBe(true)

  // The record's length is 9: 4 bytes for the slot, 1 for the flag and 4 for the item.
  room.tell(op.GR_MDM_EQUIPSLOT, op.GR_SUB_R_EQUIPSLOT_UPDATE, u16(1), u16(9), 2, true, 40)
  expect(me.findEquipSlot(2)).toEqual({ slotId: 2, itemId: 40, allowEquip: true })
})

test('the address report lists who shares an address', () => {
  const room = new TestRoom()
  room.info(op.GR_SUB_R_INFO_IP_REPORT, u16(2), '10.0.0.1', u16(2), u16(0), u16(3), '10.0.0.2', u16(1), u16(1))
  expect(room.heard.at(-1)).toEqual([
    'InfoIPReport',
    [
      { IP: '10.0.0.1', userCount: 2, chairIds: [0, 3] },
      { IP: '10.0.0.2', userCount: 1, chairIds: [1] },
    ],
  ])
})

test('an onlooker takes the chair that he watches', () => {
  const server = new TestRoom()
  const me = server.login()
  const table = server.room.getTable(0)!
  // For an onlooker the chair number says whom he watches. The chair itself must stay empty in the
  // model.
  server.status(1, 0, 2, GameDefine.ROOM_US_GAME_LOOKON)
  expect([table.getChair(2), table.getLookerCount()]).toEqual([null, 1])
  server.status(1, 0, 2, GameDefine.ROOM_US_GAME_SIT)
  // Sitting down on the same chair must also take him off the list of onlookers, or he would count
  // twice.
  expect([table.getChair(2) === me, table.getLookerCount(), me.inSit()]).toEqual([true, 0, true])
})

test.each([
  ['refused', [op.GR_SUB_R_USER_LOGIN, 16, '牌局尚未结束'], 'LoginError'],
  ['logged in elsewhere', [op.GR_SUB_R_USER_LOGINOTHERWHERE], 'LoginOtherWhere'],
] as const)('the last words come before the end of the line: %s', (_, [sub, ...body], signal) => {
  const server = new TestRoom()
  server.login()
  // These messages fire no signal; they only keep the queue busy, so that the connection ends
  // while four packets still wait.
  for (let i = 0; i < 3; i++) server.peer.send(op.GR_MDM_SYSTEM, op.GR_SUB_R_SYS_SERVER, [0, 0])
  server.peer.send(op.GR_MDM_USER, sub, body)
  server.peer.close()
  // Emptying the array in place keeps it the one that the listeners write to.
  server.heard.length = 0
  // Four steps handle the packets, one each, and the rest leave room for the end of the
  // connection, which must not overtake them.
  for (let i = 0; i < 6; i++) server.session.update(0)
  expect(server.heard.map(([name]) => name)).toEqual([signal, 'ConnectClosed'])
})
