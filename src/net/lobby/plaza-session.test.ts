/*
 * Runs a PlazaSession against a peer that plays the lobby, with a clock that moves only by hand.
 * Requests are checked by the bytes that reach the peer, and answers by the signals that the
 * session fires and by what they leave in the shared models. Before each test the models are
 * emptied and a new session is connected. The table of answers serves twice: once as it is, and
 * once as raw material for the test with damaged packets.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { useErrorSink } from '../../platform/base/errors'
import { HandClock } from '../../platform/base/hand-clock'
import { seeded } from '../../platform/base/random'
import { i8, i16, i32, i64, u8, u16, u32, u64 } from '../core/byte-archive'
import { ServerConfig } from '../core/client-session'
import { writeLengthForm } from '../core/length-update'
import { doubtServerTime, setServerTime } from '../core/server-clock'
import { TestPeer } from '../core/test-peer'
import type { Fields, FieldValues } from '../core/update-mask'
import { mfc, written } from '../core/wire'
import { gDef } from '../defs/g-def'
import { GameDefine } from '../defs/game-define'
import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { SIG_NAME as SIG } from '../defs/sig-tag'
import { UpdateDefine } from '../defs/update-define'
import { gameBoxInfoFields } from './model/game-box-info'
import { theObjectMgr } from './model/object-mgr'
import { theMyself } from './model/plaza-user'
import { questFields } from './model/quest'
import { roomInfoFields } from './model/room-info'
import { teamUserFields } from './model/team'
import { userFields } from './model/user-profile'
import { handlers } from './opcode-table'
import { PlazaSession } from './plaza-session'

let clock: HandClock
let peer: TestPeer
let session: PlazaSession
/**
 * One entry for each fired signal: its number, then its arguments.
 */
let signals: unknown[][]
/**
 * Whatever is reported to the error sink; the test with damaged packets expects it to stay empty.
 */
let errors: unknown[]

beforeEach(() => {
  clock = new HandClock()
  useClock(clock)
  // The server's time outlives a test, and one test below sets it, so it has to be dropped here.
  doubtServerTime()
  errors = []
  useErrorSink((error) => errors.push(error))
  // theMyself and theObjectMgr are shared by the whole module, so data of the previous test would
  // otherwise remain.
  theMyself.reset()
  theMyself.clearTeam()
  theObjectMgr.clear()
  peer = new TestPeer()
  session = new PlazaSession()
  session.addServerConfig(new ServerConfig('plaza', 'ws://lobby', 9000))
  signals = []
  // The 'all' listener gets the signal's name as a string; Number makes it comparable with the SIG
  // constants.
  session.on('all', (signal: string, args: unknown[]) => signals.push([Number(signal), ...args]))
  connect()
})

/**
 * Also used within tests to connect again after the session was cut off. The time doesn't move
 * here, and the signals of connecting are thrown away so that a test sees only its own.
 */
function connect(): void {
  session.connect(session.getLastOkIndex())
  clock.advance(0)
  session.update()
  signals = []
}

/** Sends a message from the lobby to the client, and returns the signals that the client then fires. */
function hear(main: number, sub: number, body: readonly unknown[] = [], requestId = 0): unknown[][] {
  peer.send(main, sub, body, requestId)
  session.update()
  // splice hands over the signals and empties the list at once, so the next call doesn't return
  // them again.
  return signals.splice(0)
}

const hearUser = (sub: number, ...body: unknown[]) => hear(lmb.LMB_MDM_USER, sub, body)

/**
 * Writes values by their kind: a plain number takes four bytes, a string is written as text and a
 * boolean as a flag. Other widths need a wrapper such as u16 or i64, and must match what the
 * handler reads.
 */
const bytes = (...values: unknown[]) => written((a) => a.push(values))
/**
 * A record is its length in 16 bits and then its content, as two pieces to be spread into a body.
 * record(99, 1) gives the length 8 and eight bytes; record() gives the length 0 and nothing else.
 */
const record = (...values: unknown[]) => [u16(bytes(...values).length), bytes(...values)]
/**
 * Uses the same field table as the model, so a test names a field and its value and needn't know
 * the encoding.
 */
const update = <T>(fields: Fields<T>, values: FieldValues) => written((a) => writeLengthForm(a, fields, values))
const hex = (data: Uint8Array) => Buffer.from(data).toString('hex')
const hexOf = (...values: unknown[]) => hex(bytes(...values))

/**
 * What the bank requests below must carry when the user types 'secret'; the typed word itself must
 * not appear in them.
 */
const SECRET = '5ebe2294ecd0e0f08eab7690d2a6ee69'

// Each row has a request, its expected request id, opcodes and body. The opcodes are plain
// numbers, so a changed constant is noticed. Id 0 means that the request isn't numbered; the first
// numbered one of a new session gets 1. In the profile row, '0200' is the count 2, '0500' the key
// 5, '01' the length of the text and '31' the character 1. Key 5 comes first although 6 was
// written first, because JavaScript lists integer keys in ascending order.
test.each<[name: string, ask: () => void, id: number, main: number, sub: number, body: string]>([
  [
    'client information',
    () =>
      session.sendPlazaInfo({ clientVer: '1.0', clientId: 'x', clientType: 2, osname: 'android', channel: 'release' }),
    0,
    1001,
    1,
    '03312e30' +
      '0178' +
      '0f010000' +
      '02' +
      '00000000' +
      '94010000' +
      '07000000616e64726f6964' +
      '00000000' +
      '0700000072656c65617365' +
      '00000000' +
      '00000000',
  ],
  ['login by name', () => session.sendLogin('ann', 'pw'), 0, 1002, 2, hexOf(mfc('ann'), mfc('pw'), mfc(), mfc())],
  ['guest login', () => session.sendGuestLogin(12345), 0, 1002, 9, hexOf('12345')],
  ['login by token', () => session.sendOAuthTokenLogin(7, 'tok'), 0, 1002, 70, hexOf(7, 'tok', '')],
  ['game tree', () => session.getGameTree(), 0, 1005, 2, hexOf(0)],
  ['unread mails', () => session.sendMailUnRead(), 0, 1006, 1001, ''],
  ['score', () => session.sendQueryUserScore(218), 0, 1002, 33, 'da00000001003f000000'],
  ['profile', () => session.sendModifyProfile({ 6: 'f', 5: 1 }), 1, 1002, 7, '0200' + '05000131' + '06000166'],
  ['bank login', () => session.sendLoginBank('secret', 0), 1, 1002, 21, hexOf(SECRET, u8(1))],
  ['withdrawal', () => session.sendWithdrawWealth('secret', 9, 0), 1, 1002, 22, hexOf(mfc(SECRET), 9, u8(0), '')],
  ['withdrawal by SMS', () => session.sendWithdrawWealth('secret', 9, 1), 1, 1002, 22, hexOf(mfc(), 9, u8(1), '')],
  ['asset bank', () => session.sendUserAssetBankDeposit(2, 2 ** 33), 1, 1002, 78, '0200' + '0000000002000000'],
  ['box without category', () => session.sendCreateBox(218), 1, 1002, 45, hexOf(218)],
  ['own team', () => session.queryTeamInfo(-1), 1, 1002, 73, ''],
  ['invitation', () => session.invitePlazaTeamAnswer('t', true), 1, 1002, 57, hexOf('t', true)],
  ['item outside a game', () => session.sendUseItem(30, 0), 1, 1007, 3, hexOf(30)],
])('asks: %s', (_name, ask, id, main, sub, body) => {
  ask()
  // The whole list is compared, so an extra packet fails the test as well as a wrong one.
  const asked = peer.take().map((p) => [p.getRequestId(), p.getMainOpcode(), p.getSubOpcode(), hex(p.str())])
  expect(asked).toEqual([[id, main, sub, body]])
})

test('a request without what it needs sends nothing', () => {
  // A complete login first, to give the session a login type that the refused calls below must not
  // change.
  session.sendOAuthTokenLogin(7, 'tok')
  peer.take()
  session.sendLogin('ann', undefined)
  session.sendOAuthTokenLogin(7, '')
  session.sendUserSearchUser(undefined)
  session.sendQueryUserGameRound(218)
  expect(peer.take()).toEqual([])
  // The incomplete login by name has not replaced the login type of the earlier request.
  expect(session.loginType).toBe(gDef.LoginType.LOGIN_T_OAUTH_TOKEN)
})

test('a login fills the own user; a refused one leaves it', () => {
  session.sendOAuthTokenLogin(7, 'tok')
  // The part of the answer up to the flag; the session key and what follows may be missing, as the
  // end of this test shows.
  const identity = [i32(0), 7, mfc('ann'), i16(0), true]
  expect(hearUser(lmb.LMB_SUB_R_USER_LOGIN, ...identity, 'key', true, i64(99))).toEqual([[SIG.sigLoginSuccess]])
  expect(theMyself).toMatchObject({ Id: 7, account: 'ann', sessionKey: 'key', firstLogin: true, lastLoginTime: 99 })
  // The answer doesn't name the login type; it comes from the request that the session sent.
  expect(theMyself.getLoginType()).toBe(gDef.LoginType.LOGIN_T_OAUTH_TOKEN)

  expect(hearUser(lmb.LMB_SUB_R_USER_LOGIN, i32(22))).toEqual([[SIG.sigLoginError, 22, '']])
  // An answer without even a result code must count as a failure, not as a success with code 0.
  expect(hearUser(lmb.LMB_SUB_R_USER_LOGIN), 'cut off').toEqual([[SIG.sigLoginError, undefined, '']])
  expect(theMyself.getAccount()).toBe('ann')

  // The answer without its tail clears the key and the times of the earlier login instead of
  // keeping them.
  hearUser(lmb.LMB_SUB_R_USER_LOGIN, ...identity)
  expect(theMyself).toMatchObject({ sessionKey: '', firstLogin: false, lastLoginTime: 0 })
})

test('one packet is handled in an update', () => {
  // This packet waits in the queue, so the update inside hear takes it and leaves 'two' for the
  // next update.
  peer.send(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_R_PLAZA_NOTIFY_MESSAGE, ['one'])
  expect(hear(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_R_PLAZA_NOTIFY_MESSAGE, ['two'])).toEqual([[SIG.sigPlazaNotifyMsg, 'one']])
  session.update()
  expect(signals).toEqual([[SIG.sigPlazaNotifyMsg, 'two']])
})

test('who is put out is disconnected before he hears of it, and can connect again', () => {
  // Starts as true, so the test also fails if the listener isn't called.
  let connected = true
  session.bindLast(SIG.sigKickedOut, () => {
    connected = session.isConnected()
  })
  expect(hearUser(lmb.LMB_SUB_R_USER_KICKED_OUT, u8(3), 'bye')).toEqual([[SIG.sigKickedOut, 3, 'bye']])
  expect(connected).toBe(false)
  // Being put out must not lead to a second signal about the lost connection.
  session.update()
  expect(signals).toEqual([])
  connect()
  expect(hearUser(lmb.LMB_SUB_R_USER_LOGINOTHERWHERE)).toEqual([[SIG.sigLoginOtherWhere]])
})

const { LMB_MDM_USER: USER, LMB_MDM_ITEM: ITEM } = lmb

/** Answers of the lobby, each with the signals that the answer must lead to. A test below damages the same answers. */
const answers: [main: number, sub: number, body: unknown[], ...signals: unknown[][]][] = [
  [lmb.LMB_MDM_SYSTEM, lmb.LMB_SUB_R_SYS_SYNC, [i64(1.8e9)], [SIG.sigSystemSync, 1.8e9]],
  [lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_R_PLAZA_MESSAGE, [u8(1), 4, mfc('喜报')], [SIG.sigPlazaMessage, 1, 4, '喜报']],
  [lmb.LMB_MDM_MAIL, lmb.LMB_SUB_R_MAIL_UNREAD_COUNT, [u16(2), u16(3)], [SIG.sigMailUnread, 2, 3]],
  [ITEM, lmb.LMB_SUB_R_ITEM_USE, [i32(-2)], [SIG.sigItemUse, -2, 0]],
  [lmb.LMB_MDM_MALL, lmb.LMB_SUB_R_MALL_BUY, [i32(5)], [SIG.sigBuyMall, 5]],
  [USER, lmb.LMB_SUB_R_USER_JOIN_BOX, [i8(0), 31], [SIG.sigUserJoinBox, 0, 31, 0]],
  [USER, lmb.LMB_SUB_R_USER_QUERY_BOX, [i8(-1), 5, 6], [SIG.sigUserQueryBox, -1, 0, 0, 0]],
  [
    USER,
    lmb.LMB_SUB_R_USER_ASSET_BANK_GET_BALANCE,
    [0, u16(2), u64(2 ** 40)],
    [SIG.sigUserAssetBankGetBalance, 0, '', 2, 2 ** 40],
  ],
  [USER, lmb.LMB_SUB_R_USER_ASSET_BANK_GET_BALANCE, [8, '忙'], [SIG.sigUserAssetBankGetBalance, 8, '忙', 0, 0]],
  [USER, lmb.LMB_SUB_R_USER_ASSET_BANK_WITHDRAW, [0], [SIG.sigUserAssetBankWithdraw, 0, '']],
  [
    USER,
    lmb.LMB_SUB_R_USER_SEARCH_USER,
    ['', u16(2), record(1, 'a', 2, i32(3), 'face', u8(1)), record(4, 'b', 5, i32(6))].flat(),
    [
      SIG.sigUserSearchUser,
      {
        data: [
          { dwUserId: 1, strName: 'a', dwFaceId: 2, dwNumber: 3, customFaceId: 'face', gender: 1 },
          { dwUserId: 4, strName: 'b', dwFaceId: 5, dwNumber: 6 },
        ],
      },
    ],
  ],
  [
    USER,
    lmb.LMB_SUB_R_USER_PLAZA_TEAM_INVITES_INFO,
    [u16(2), record('t1', 10), record('t2', 20)].flat(),
    [
      SIG.sigPlazaTeamInvites,
      [
        { teamId: 't1', leftTime: 10 },
        { teamId: 't2', leftTime: 20 },
      ],
    ],
  ],
  [USER, lmb.LMB_SUB_R_USER_PLAZA_TEAM_INVITES_INFO, [u16(0)]],
  [
    USER,
    lmb.LMB_SUB_R_USER_PLAZA_TEAM_INFO,
    ['t', 1, 4, 31, 0, u16(1), record(1, i8(0), 500, 'ann', 'h')].flat(),
    [
      SIG.sigPlazaTeamInfo,
      {
        teamId: 't',
        captainId: 1,
        teamSize: 4,
        roomId: 31,
        playerInfo: [{ userId: 1, state: 0, gold: 500, nick: 'ann', head: 'h' }],
      },
    ],
  ],
  [lmb.LMB_MDM_QUEST, lmb.LMB_SUB_R_QUEST_CREATE_PROGRESS, [u16(0)], [SIG.sigQuestCreateProgress]],
  [lmb.LMB_MDM_GAMEROOM, lmb.LMB_SUB_R_GAMEROOM_UPDATE_INFO2, [u16(0)]],
  [USER, 999, []],
]

// The rest parameter collects the signals of a row. A row without them expects an empty list, as
// with the unknown sub opcode 999.
test.each(answers)('hears %i/%i', (main, sub, body, ...expected) => {
  expect(hear(main, sub, body)).toEqual(expected)
})

test('the bank gives out a token, and reports only what the user asked for', () => {
  const bank = (requestId: number, ...body: unknown[]) => hear(USER, lmb.LMB_SUB_R_USER_LOGIN_BANK, body, requestId)
  // Request id 0 means that the user didn't ask, so no signal is fired, but the token is still
  // kept.
  expect(bank(0, i32(0), i32(5000), 'tok')).toEqual([])
  expect(bank(1, i32(3))).toEqual([[SIG.sigLoginBank, 3, 0]])
  expect(bank(1, i32(0), i32(5000))).toEqual([[SIG.sigLoginBank, 0, 5000]])
  session.sendWithdrawWealth(undefined, 9, 0)
  // The withdrawal carries 'tok' from the first answer: neither the refusal nor the answer without
  // a token has wiped it.
  expect(hex(peer.take()[0]!.str())).toBe(hexOf(mfc(), 9, u8(0), 'tok'))
})

test('an update tells its fields and is forgotten after the signal', () => {
  const { USER_FIELD_WEALTH: WEALTH } = UpdateDefine
  let marked = false
  session.bindLast(SIG.sigUserUpdate, () => {
    // Looks at the mask while the signal is being fired, the one moment at which listeners can
    // rely on it.
    marked = theMyself.isFieldUpdate(WEALTH)
  })
  expect(hearUser(lmb.LMB_SUB_R_USER_UPDATE, update(userFields, { [WEALTH]: 1000 }))).toEqual([
    [SIG.sigUserUpdate, [WEALTH]],
  ])
  // The value stays, but its mark is gone once the signal has been handled.
  expect([theMyself.getWealth(), marked, theMyself.isFieldUpdate(WEALTH)]).toEqual([1000, true, false])
})

test('boxes come, change and go', () => {
  const round = (value: number) => update(gameBoxInfoFields, { [UpdateDefine.USER_BOX_FIELD_SETUP_ROUND]: value })
  // Pairs of box code and round, in the order of the map.
  const rounds = () => [...theMyself.getGameboxInfoMap().values()].map((box) => [box.getBoxCode(), box.getRound()])

  const list = [...record(100, round(4)), ...record(200, round(8))]
  // One signal for the whole list, with the last box in it. The expected box is looked up after
  // hearUser has run, because the argument of toEqual is evaluated later.
  expect(hearUser(lmb.LMB_SUB_R_USER_QUERY_CREATED_BOX_LIST, u16(2), ...list)).toEqual([
    [SIG.sigQueryGameBoxInfo, 0, theMyself.findGameBoxInfo(200)],
  ])
  expect(rounds()).toEqual([
    [100, 4],
    [200, 8],
  ])

  // Here the code and a flag follow the record instead of standing inside it. Box 300 is reported
  // as gone but was never known, so three entries give two signals.
  const changes = [...record(round(5)), 100, true, ...record(round(9)), 200, true, ...record(), 300, false]
  expect(hearUser(lmb.LMB_SUB_R_USER_UPDATE_BOX_LIST, u16(3), ...changes)).toHaveLength(2)
  expect(rounds()).toEqual([
    [100, 5],
    [200, 9],
  ])

  // Fetched before the box goes, since it can't be found afterwards; the signal must still carry
  // it.
  const box = theMyself.findGameBoxInfo(100)
  const gone = hearUser(lmb.LMB_SUB_R_USER_UPDATE_BOX_LIST, u16(1), ...record(), 100, false)
  expect(gone).toEqual([[SIG.sigUpdateGameBoxInfo, box, false]])
  expect(rounds()).toEqual([[200, 9]])
})

test('an aristocrat update keeps what it does not carry and shows the record before it', () => {
  const now = Math.floor(clock.now() / 1000)
  // The 21 is the length of the record: three numbers of 4 bytes, a flag of 1 and a time of 8.
  hearUser(lmb.LMB_SUB_R_USER_QUERY_ARISTOCRAT_INFO, u16(1), u16(21), 5, 10, 1, false, i64(now + 10))
  // Here the length is 16: two numbers of 4 bytes and a time of 8.
  hearUser(lmb.LMB_SUB_R_USER_QUERY_ARISTOCRAT_LEVEL_DATA, u16(1), u16(16), 5, 1, i64(now))
  const previous = theMyself.getAristocratInfoById(5)
  // This update has no expiry date, so the one from the first answer, now + 10, has to survive.
  const change = () => hearUser(lmb.LMB_SUB_R_USER_UPDATE_ARISTOCRAT_INFO, 5, 60, 2, '7,8')
  expect(change()).toEqual([[SIG.sigUpdateAristocratInfo, 5, '7,8', previous]])
  // The old record still has its old values, so the update must have made a new record and not
  // changed this one.
  expect(previous).toMatchObject({ point: 10, level: 1 })
  expect(theMyself.getAristocratInfoById(5)).toMatchObject({
    point: 60,
    level: 2,
    isFrozen: false,
    expirdate: now + 10,
  })
  expect(theMyself.getAristocratInfoById(5).levelDataMap.get(1)).toEqual({ level: 1, expirdate: now })
  // Goes to the exact second of expiry. If the clock stands 300 ms past a full second, it advances
  // by 9700 ms and lands on now + 10.
  clock.advance(10_000 - (clock.now() % 1000))
  // The frozen state is checked after another update; at the very second of expiry it must already
  // be true.
  change()
  expect(theMyself.getAristocratInfoById(5).isFrozen).toBe(true)
})

test('a VIP is frozen by the lobby’s clock, and never without a date', () => {
  const now = Math.floor(clock.now() / 1000)
  // Sends an update for the same user level, with or without an expiry date, and returns the
  // frozen state that results.
  const isFrozen = (...expiry: unknown[]) => {
    hearUser(lmb.LMB_SUB_R_USER_UPDATE_ARISTOCRAT_INFO, 6, 60, 2, '', ...expiry)
    return theMyself.getAristocratInfoById(6).isFrozen
  }
  // The first call has no date at all and must not freeze. The second stores now + 100, which the
  // next step relies on.
  expect([isFrozen(), isFrozen(i64(now + 100))]).toEqual([false, false])
  setServerTime(now + 3600)
  // The lobby's clock is an hour ahead while the local one hasn't moved. Without a new date the
  // stored now + 100 has passed, so the first is frozen; now + 3610 is still ahead, so the second
  // isn't.
  expect([isFrozen(), isFrozen(i64(now + 3610))]).toEqual([true, false])
})

test('the own team', () => {
  const info = (...body: unknown[]) => hearUser(lmb.LMB_SUB_R_USER_QUERY_PLAZA_TEAM_INFO, ...body)
  const nick = (name: string) => update(teamUserFields, { [UpdateDefine.PLAZA_TEAM_MEM_FIELD_NICKNAME]: name })
  // Makes member 7 the player himself, which matters when that member quits.
  theMyself.setId(7)

  expect(info('t', 7, 4, 0, 1234, u16(2), ...record(7, nick('ann')), ...record(8, nick('bob')))).toEqual([
    [SIG.sigUserQueryPlazaTeamInfo, theMyself.getTeam()],
  ])
  expect(theMyself.getTeam()?.getTeamUser(8).getNickName()).toBe('bob')
  // An empty team id gives a signal with null, but the stored team stays, as the next steps show.
  expect(info('')).toEqual([[SIG.sigUserQueryPlazaTeamInfo, null]])

  hearUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_UPDATE, 8, nick('rob'))
  expect(theMyself.getTeam()?.getTeamUser(8).getNickName()).toBe('rob')
  hearUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_QUIT, 8)
  // Checks the keys of the map, because getTeamUser(8) would add the member again.
  expect([...(theMyself.getTeam()?.getTeamUserMap().keys() ?? [])]).toEqual([7])
  // When the player himself quits, the whole team goes, not just his entry.
  expect(hearUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_QUIT, 7)).toEqual([[SIG.sigPlazaTeamMemberQuit, 7]])
  expect(theMyself.getTeam()).toBeNull()

  // An answer without members fires nothing, yet the team is stored.
  expect(info('u', 9, 4, 0, 1, u16(0))).toEqual([])
  expect(theMyself.getTeam()?.getTeamId()).toBe('u')
  expect(hearUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_DISMISS)).toEqual([[SIG.sigPlazaTeamDismiss]])
  expect(theMyself.getTeam()).toBeNull()
})

test('items, with and without batches', () => {
  const hearItem = (sub: number, ...body: unknown[]) => hear(ITEM, sub, body)
  expect(hearItem(lmb.LMB_SUB_R_ITEM_OWN_DATA_LIST, u16(2), 30, u16(2), i64(0), 31, u16(1), i64(9))).toEqual([
    [SIG.sigItem, 30],
    [SIG.sigItem, 31],
  ])
  // The short count says 1, but the message goes on, so 70000 counts. It replaces the 2 from the
  // list above and is not added to it.
  hearItem(lmb.LMB_SUB_R_ITEM_UPDATE_OWN_DATA, 30, u16(1), i64(900), 70000, i64(100), u64(7))
  // Item 31 is in the first list, without a batch, and item 32 in the second, with one.
  hearItem(
    lmb.LMB_SUB_R_ITEM_OWN_DATA_LIST_V2,
    u16(1),
    ...record(31, 5, i64(8)),
    u16(1),
    ...record(32, 3, i64(90), i64(10), u64(6)),
  )
  // An item with a single batch has that batch's count and expiry as its own.
  const batch = (count: number, timeExpired: number, bundleId: number, availableTime: number) => ({
    count,
    timeExpired,
    data: [{ count, timeExpired, bundleId, availableTime }],
  })
  expect(theMyself.getItemByID(30)).toMatchObject(batch(70000, 900, 7, 100))
  expect(theMyself.getItemByID(31)).toMatchObject({ count: 5, timeExpired: 8 })
  expect(theMyself.getItemByID(32)).toMatchObject(batch(3, 90, 6, 10))
})

test('quests and equip slots', () => {
  const progress = update(questFields, { [UpdateDefine.USER_QUEST_FIELD_STATUS]: UpdateDefine.QUEST_STATUS_SUCCESS })
  const change = () => hear(lmb.LMB_MDM_QUEST, lmb.LMB_SUB_R_QUEST_UPDATE_PROGRESS, [12, progress])
  // The first message makes the quest, hence true; the same message a minute later finds it, hence
  // false.
  expect(change()).toEqual([[SIG.sigQuestUpdateProgress, 12, true]])
  clock.advance(60_000)
  expect(change()).toEqual([[SIG.sigQuestUpdateProgress, 12, false]])
  expect(theMyself.findQuest(12)?.isComplete()).toBe(true)
  // The time must be that of the second update, not that of the quest's creation.
  expect(theMyself.findQuest(12)?.getUpdateTime()).toBe(Math.floor(clock.now() / 1000))

  const slots = (...body: unknown[]) => hear(lmb.LMB_MDM_EQUIPSLOT, lmb.LMB_SUB_R_EQUIPSLOT_UPDATE_SLOTS, body)
  // Two slots in one message give 0 in the signal; a single slot is named by its id.
  expect(slots(u16(2), ...record(1, true, 30), ...record(2, true, 31))).toEqual([[SIG.sigEquipSlotUpdateSlots, 0]])
  expect(slots(u16(1), ...record(2, true, 32))).toEqual([[SIG.sigEquipSlotUpdateSlots, 2]])
  expect([theMyself.isItemEquiped(30, 1), theMyself.isItemEquiped(32, 2)]).toEqual([true, true])
})

/**
 * One page of a longer list: the total number of records, the index of the first one here, the
 * count and the records. A page is the last one when offset and count reach the total.
 */
const page = (total: number, offset: number, ...records: Uint8Array[][]) => [
  total,
  offset,
  u16(records.length),
  ...records.flat(),
]

test('the game tree stands when its last page has come', () => {
  const { GTI_GAME, GTI_ROOM } = GameDefine
  const tree = (sub: number, body: unknown[]) => hear(lmb.LMB_MDM_GAMETREE, sub, body)
  const room = record(31, mfc('一号房'), mfc('ws://a;'), u16(9100), 218, u8(3), u16(400))
  // Games and rooms are sent ahead of the nodes, since the nodes refer to them by id.
  expect(tree(lmb.LMB_SUB_R_GAMETREE_GAMELIST, page(1, 0, record(218, mfc('翻簇'), mfc('fc'))))).toEqual([
    [SIG.sigGameTreeGameList],
  ])
  expect(tree(lmb.LMB_SUB_R_GAMETREE_ROOMLIST, page(1, 0, room))).toEqual([[SIG.sigGameTreeRoomList]])

  // The optional end of a node's record. Node 'a' leaves it out and must get the defaults.
  const options = [8, 'url', 0xff, '', 1, '.x', u16(2), '0-9']
  // Both rooms name node 1 as their parent, but it comes last and on another page, so the tree
  // can't be built before all pages are in.
  const nodes = [
    record(2, 1, u8(GTI_ROOM), mfc('b'), 31, i32(2), ...options, 'pc', true, '', 'play=1'),
    record(3, 1, u8(GTI_ROOM), mfc('a'), 31, i32(1)),
    record(1, 0, u8(GTI_GAME), mfc('翻簇'), 218, i32(0), ...options),
  ]
  // Two of three nodes: no signal, and the tree isn't touched yet.
  expect(tree(lmb.LMB_SUB_R_GAMETREE_NODES, page(3, 0, ...nodes.slice(0, 2)))).toEqual([])
  expect(theObjectMgr.getGameTreeRoot()?.hasChildren() ?? false).toBe(false)
  // Offset 2 and one record make 3, the total, so now the tree is built and both signals fire.
  expect(tree(lmb.LMB_SUB_R_GAMETREE_NODES, page(3, 2, ...nodes.slice(2)))).toEqual([
    [SIG.sigReceiveGameTreeBefore],
    [SIG.sigReceiveGameTree],
  ])

  const game = theObjectMgr.getGameTreeRoot()?.getChild(0)
  // 'a' has the sort value 1 and 'b' has 2, so 'a' comes first although it was sent second.
  expect(game?.map((node) => [node.getName(), node.getOption(), node.getUrl(), node.getExtendProperties()])).toEqual([
    ['a', 0, '', null],
    ['b', 8, 'url', 'play=1'],
  ])
  expect([game?.getValidWealthRange(), game?.getBlackChannel()]).toEqual(['0-9', null])
  // The node must point to the very object in the room map, or later updates of the room wouldn't
  // show in the tree.
  expect(game?.getChild(0)?.getItemPtr()).toBe(theObjectMgr.getRoom(31))

  const rooms = (sub: number, body: unknown[]) => hear(lmb.LMB_MDM_GAMEROOM, sub, body)
  // Room 99 is unknown and has to be skipped without spoiling the record after it.
  const populations = page(2, 0, record(99, 1), record(31, 50))
  expect(rooms(lmb.LMB_SUB_R_GAMEROOM_UPDATE_INFO, populations)).toEqual([[SIG.sigUpdateRoomInfo]])
  // The room has 50 players, but both nodes show it, so the game adds up 50 + 50.
  expect(game?.getOnlineCount()).toBe(100)

  const closed = update(roomInfoFields, { [UpdateDefine.GAMEROOM_FIELD_OPENED]: false })
  const changes = [u16(2), ...record(99, closed), ...record(31, closed)]
  expect(rooms(lmb.LMB_SUB_R_GAMEROOM_UPDATE_INFO2, changes)).toEqual([[SIG.sigUpdateRoomInfo]])
  expect(theObjectMgr.getRoom(31)).toMatchObject({ opened: false })
  // The marks of the update are cleared once its signal has been fired.
  expect(theObjectMgr.getRoom(31)?.hasFieldUpdate()).toBe(false)
  // The update for room 99 must not have created a room.
  expect(theObjectMgr.getRoomInfoMap().size).toBe(1)
})

test('system messages of all pages, by priority', () => {
  // The priority is signed; one message below uses -1.
  const message = (text: string, priority: number) => record(text, '', i16(priority), u16(1))
  const config = (body: unknown[]) => hear(lmb.LMB_MDM_CONFIG, lmb.LMB_SUB_R_CONFIG_SYS_MSGS, body)
  const texts = () => theObjectMgr.getPlazaSysMsg().map((m) => m.content)
  expect(config(page(3, 0, message('c', 3), message('b', 1)))).toEqual([])
  // The signal waits for the last page, and the sorting covers both pages: -1, 1, 3.
  expect(config(page(3, 2, message('a', -1)))).toEqual([[SIG.sigPlazaConfigSysMsg]])
  expect(texts()).toEqual(['a', 'b', 'c'])
  // A new list that starts at offset 0 replaces the old one and isn't added to it.
  config(page(1, 0, message('new', 0)))
  expect(texts()).toEqual(['new'])
})

test('damaged packets do no harm', () => {
  // Keeps the log lines of thousands of packets out of the test's output.
  vi.spyOn(console, 'info').mockReturnValue()
  // A fixed seed gives the same damage on every run, so a failure can be repeated.
  const random = seeded(4)
  // A whole number from 0 to count - 1.
  const int = (count: number) => Math.floor(random() * count)
  const pick = <T>(list: readonly T[]) => list[int(list.length)]!
  // All pairs of main and sub opcodes that have a handler. Object keys are strings, so the plus
  // signs turn them back into numbers.
  const subs = Object.entries(handlers).flatMap(([main, own]) => Object.keys(own).map((sub) => [+main, +sub] as const))
  const bodies = [
    ...answers.map(([, , body]) => bytes(...body)),
    bytes(u16(1), ...record(1, update(userFields, { 1: 'ann', 13: 5, 47: 'url' }))),
    bytes(...page(2, 0, record(1, 0, u8(2), mfc('a'), 218, i32(0)), record(2, 1, u8(4), mfc('b'), 31, i32(0)))),
  ]
  // Four kinds of damage: about one byte in eight replaced at random; the end cut off; the body
  // doubled, with a run of 0xff whose start and end are drawn separately, so that it may be empty;
  // and huge counts or lengths in front, with filler behind.
  const damages: ((body: Uint8Array) => Uint8Array)[] = [
    (body) => body.map((byte) => (int(8) ? byte : int(256))),
    (body) => body.slice(0, int(body.length)),
    (body) => bytes(body, body).fill(0xff, int(body.length), int(body.length) + 6),
    (body) => bytes(u16(0xffff), u32(0xfffffffe), body, new Uint8Array(int(4000)).fill(int(256))),
  ]
  for (let i = 0; i < 3000; i++) {
    // A damaged body can still reach a handler that disconnects, such as the one for being put
    // out.
    if (!session.isConnected()) connect()
    // The handler and the body are picked independently, so handlers also get bodies that were
    // meant for others.
    const [main, sub] = pick(subs)
    const body = pick(damages)(pick(bodies))
    // Once in a hundred rounds the bytes are sent without a packet around them, to test the
    // reading of the packet itself.
    if (i % 100 === 0) peer.sendBytes(body)
    else hear(main, sub, [body])
  }
  expect(errors).toEqual([])
  // After all this the session must still connect and handle a sound message as usual.
  connect()
  expect(hear(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_R_PLAZA_NOTIFY_MESSAGE, ['well'])).toEqual([
    [SIG.sigPlazaNotifyMsg, 'well'],
  ])
})
