/*
 * Drives the client's real `PlazaSession` against the servers of a `TestServers` and checks the
 * signals that the client raises as well as the state that both sides hold afterwards. Most tests
 * first call `login`, then make each request through `ask`, which lets the servers run and returns
 * just the signals of that request. The client keeps its state in `theMyself` and `theObjectMgr`,
 * which all sessions in a test share, so they are emptied before each test. Time passes only as
 * `servers.run` moves it on, which is how a test can wait for minutes.
 */
import { beforeEach, expect, test } from 'vitest'
import { GameDefine } from '../../src/net/defs/game-define'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import { UserDefine } from '../../src/net/defs/user-def'
import { theObjectMgr } from '../../src/net/lobby/model/object-mgr'
import { theMyself } from '../../src/net/lobby/model/plaza-user'
import { PlazaSession } from '../../src/net/lobby/plaza-session'
import { MATCHING, PLAIN, PRIVATE, TestServers } from '../room/test-servers'
import type { User } from '../users'

let servers: TestServers
let session: PlazaSession
/**
 * The connection goes on adding signals to this same array, so a test may keep a reference to it
 * after a later login.
 */
let heard: unknown[][]
let user: User

// The client's two stores belong to their modules and outlive a test, so without the reset a test
// would see the rooms and the profile of the one before.
beforeEach(() => {
  servers = new TestServers()
  theMyself.reset()
  theObjectMgr.clear()
  user = servers.user(1)
})

/**
 * Opens a fresh session as user 1 and puts its signals into a new `heard`. The default token is
 * the right one for this user.
 */
function login(token = 'token1'): void {
  session = new PlazaSession()
  heard = servers.connect(session, 'lobby')
  session.getSystemTime()
  session.getGameTree()
  session.sendOAuthTokenLogin(1, token)
  servers.run()
}

/** Makes a request and returns the signals that follow. */
function ask(request: () => void): unknown[][] {
  // Emptied in place, because the connection still writes to this array. The copy returned below
  // keeps one answer from being erased by the next request.
  heard.length = 0
  request()
  servers.run()
  return [...heard]
}

test('after a login the client knows all that opens the hall', () => {
  user.give(2301, 1, 99)
  user.slots.set(4, 2301)
  user.quests.set(7, { status: 1, rewarded: false, counts: [3] })
  user.changeVip({ point: 600, level: 2, expiry: 50 })
  login()
  // No signal tells of the tree, because the client has asked for it before its login.
  expect(heard.map(([signal]) => signal)).toEqual([
    ...['ConnectSuccess', 'SystemSync', 'LoginSuccess', 'UserCreate', 'Item'],
    ...['EquipSlotUpdateSlots', 'QuestCreateProgress', 'MailUnread', 'QueryGameBoxInfo', 'PlazaInitFinished'],
  ])
  expect(theMyself).toMatchObject({ Id: 1, nickname: '玩家1', happyBean: 5000, wealth: 300, bankPwdInited: false })
  expect(theMyself.isItemEquiped(2301, 4)).toBe(true)
  expect(theMyself.findQuest(7)?.getEventCount(0)).toBe(3)
  expect(theMyself.getAristocratInfoById(2)).toMatchObject({ level: 2, expirdate: 50 })

  // -1 says that the user has no private table.
  expect(ask(() => session.senQueryBox(0))).toEqual([['UserQueryBox', -1, 0, 0, 0]])
  ask(() => session.getGameTree())
  const station = theObjectMgr.getGameTreeNodeByGameId(218)?.getChild(0)
  // The node must hold the very object that the object manager has for the room, so that later
  // updates of the room show in the tree too.
  expect(station?.getChild(0)?.getItemPtr()).toBe(theObjectMgr.getRoom(PLAIN))
  expect(station?.getOnlineCount()).toBe(20)
  expect(theObjectMgr.getRoom(MATCHING)).toMatchObject({ serverPort: 7001, roomOption: 0x5000, minScore: 1000 })
  expect(servers.log).toEqual([])
})

// The user stays without a login after the refusal, so the request that follows gets no answer at
// all.
test('a wrong token is refused with the code that has the client renew it', () => {
  login('token2')
  expect(heard.at(-1)).toEqual(['LoginError', 22, expect.any(String)])
  expect(ask(() => session.sendCheckBankPassInit())).toEqual([])
})

test('the bank keeps what is brought to it', () => {
  login()
  // Each change of a balance also raises a `UserUpdate`. It is filtered out so that the checks see
  // only the bank's answers.
  const bank = (request: () => void) => ask(request).filter(([signal]) => signal !== 'UserUpdate')
  // The steps build on each other. Code 2 means that no password is set yet. The first deposit
  // takes the wealth from 300 to 100, so the second one of 200 fails with 9. Withdrawing fails
  // with 11 until a login to the bank has succeeded, even though the request carries the right
  // password. After it, 50 of the 200 in the bank come back, which leaves 150 on each side.
  expect(bank(() => session.sendLoginBank('123456'))).toEqual([['LoginBank', 2, 0]])
  expect(bank(() => session.sendInitBankPass('123456'))).toEqual([['InitBankPass', 0]])
  expect(bank(() => session.sendDepositWealth(200))).toEqual([['BankDeposit', 0]])
  expect(bank(() => session.sendDepositWealth(200))).toEqual([['BankDeposit', 9]])
  expect(bank(() => session.sendWithdrawWealth('123456', 50, 0))).toEqual([['BankWithdraw', 11]])
  expect(bank(() => session.sendLoginBank('654321'))).toEqual([['LoginBank', 3, 0]])
  expect(bank(() => session.sendLoginBank('123456'))).toEqual([['LoginBank', 0, 200]])
  expect(bank(() => session.sendWithdrawWealth('123456', 50, 0))).toEqual([['BankWithdraw', 0]])
  expect([theMyself.getWealth(), user.bank.wealth]).toEqual([150, 150])

  // The beans have an account of their own, here named by the 2. Of 5000 beans 4000 go in, so 4001
  // can't be taken out and 1000 remain in hand.
  expect(bank(() => session.sendUserAssetBankDeposit(2, 4000))).toEqual([['UserAssetBankDeposit', 0, '']])
  expect(bank(() => session.sendUserAssetBankWithdraw(2, 4001))).toEqual([['UserAssetBankWithdraw', 1, '余额不足']])
  expect(bank(() => session.sendUserAssetBankGetBalance(2))).toEqual([['UserAssetBankGetBalance', 0, '', 2, 4000]])
  expect(theMyself.getHpBean()).toBe(1000)
})

test('what a user changes or uses comes back as an update', () => {
  user.slots.set(4, 0)
  user.give(900)
  user.give(2301)
  user.quests.set(7, { status: 1, rewarded: false, counts: [], event: 'share' })
  user.record.win = 8
  login()
  const { USER_ATTR_FACE_ID: face, USER_ATTR_WEALTH: wealth } = UserDefine
  // The request also tries to set the wealth. Only the face may be edited, so one field comes
  // back, and the last check of this test finds the wealth still at 300.
  expect(ask(() => session.sendModifyProfile({ [face]: 3, [wealth]: 9 }))).toEqual([['UserUpdate', [5]]])
  // The item is taken before the answer is sent, and its effect on the profile comes after the
  // answer.
  expect(ask(() => session.sendUseItem(900, 218)).map(([signal, result]) => [signal, result])).toEqual([
    ['Item', 900],
    ['ItemUse', 0],
    ['UserUpdate', [16]],
  ])
  // The only one is used up now, which gives 2. Item 2301 is owned but has no effect in the lobby,
  // which gives 6.
  expect(ask(() => session.sendUseItem(900))).toEqual([['ItemUse', 2, 900]])
  expect(ask(() => session.sendUseItem(2301))).toEqual([['ItemUse', 6, 2301]])
  expect(ask(() => session.sendEquipSlotEquip(4, 2301))).toEqual([
    ['EquipSlotUpdateSlots', 4],
    ['EquipSlotEquip', 0],
  ])
  // The user doesn't own item 2302, so the slot keeps what it has and no slot update comes.
  expect(ask(() => session.sendEquipSlotEquip(4, 2302))).toEqual([['EquipSlotEquip', 1]])
  expect(ask(() => session.sendShareWeixin(7))).toEqual([['QuestUpdateProgress', 7, false]])
  expect(theMyself.findQuest(7)?.isComplete()).toBe(true)
  ask(() => session.sendQueryUserScore(218))
  expect([theMyself.getFaceId(), theMyself.getWealth(), theMyself.findUserGameInfo(218)?.winRound]).toEqual([3, 300, 8])
})

test('the lobby leads to a private table, and back to it', () => {
  login()
  const [created] = ask(() => session.sendCreateBox(218))
  const number = created![2] as number
  expect(created).toEqual(['UserCreateBox', 0, number, PRIVATE])
  // The lobby has only handed out a number and named the room. Nobody can join until the owner has
  // set up the table in that room under this number.
  expect(ask(() => session.sendJoinBox(0, number))).toEqual([['UserJoinBox', 1, 0, 0]])
  servers.enter(1, PRIVATE).session.sendCreateBox(number, 1, 8)
  servers.run()
  expect(ask(() => session.sendJoinBox(0, number))).toEqual([['UserJoinBox', 0, PRIVATE, 218]])
  expect(ask(() => session.senQueryBox(0))).toEqual([['UserQueryBox', 0, number, PRIVATE, 218]])
  expect(ask(() => session.sendCreateBox(218))).toEqual([['UserCreateBox', 14, 0, 0]])
})

test('who is in a hand is told so instead of being asked about private tables', () => {
  const player = servers.enter(1, PLAIN)
  player.session.sendSitdown(GameDefine.INVALID_TABLE_ID, GameDefine.INVALID_CHAIR_ID)
  servers.run()
  player.frame(1)
  servers.run()
  login()
  // The first test shows that a login normally ends with the news about private tables. Here the
  // room of the running hand is named in its place.
  expect(heard.find(([signal]) => signal === 'UserWealthRoomLocked')?.[1]).toBe(PLAIN)
  expect(heard.some(([signal]) => signal === 'QueryGameBoxInfo')).toBe(false)
  expect(ask(() => session.sendUserAssetBankDeposit(2, 10))[0]).toEqual(['UserAssetBankDeposit', 1, expect.any(String)])
})

test('the bank takes nothing from who is ready for a hand', () => {
  login()
  const player = servers.enter(1, PLAIN)
  player.session.sendSitdown(GameDefine.INVALID_TABLE_ID, GameDefine.INVALID_CHAIR_ID)
  servers.run()
  player.frame(op.GR_SUB_FRAME_USERREADY)
  servers.run()
  servers.tables[0]!.end(0)
  // The robots aren't ready yet, so the next hand hasn't begun.
  player.frame(op.GR_SUB_FRAME_USERREADY)
  // Long enough for the room to learn that the player is ready, but too short for the robots.
  // `ask` would let the servers run on, and the next hand might begin before the deposit is
  // decided.
  servers.run(10)
  session.sendUserAssetBankDeposit(2, 5000)
  servers.run(30)
  // The table must not be playing, or the refusal could come from a running hand instead of from
  // the player being ready.
  expect([servers.tables[0]!.isPlaying, user.profile.beans]).toEqual([false, 5000])
  expect(heard.at(-1)).toEqual(['UserAssetBankDeposit', 1, expect.any(String)])
})

test('a second login ends the first', () => {
  login()
  // `login` puts a new array into `heard`, so the old one has to be kept here to see how the first
  // session ends.
  const first = heard
  login()
  expect(first.slice(-2).map(([signal]) => signal)).toEqual(['LoginOtherWhere', 'ConnectClosed'])
  expect(session.isConnected()).toBe(true)
  expect(ask(() => session.sendCheckBankPassInit())).toEqual([['CheckBankPassInit', false]])
})

test('a team forms around its captain and follows him', () => {
  login()
  const [captain, captainHeard] = [session, heard]
  const created = ask(() => captain.createPlazaTeam(218, 2))
  const teamId = created.at(-1)![2] as string
  expect(created.map(([signal]) => signal)).toEqual(['UserQueryPlazaTeamInfo', 'CreatePlazaTeam'])
  // The captain is still alone, so the team isn't complete and the choice is refused with 1.
  expect(ask(() => captain.plazaTeamChoiceRoom(PLAIN))).toEqual([['PlazaTeamChoiceRoom', 1]])

  // Both clients write to the same `theMyself`, so only their signals can be checked.
  servers.user(2)
  const friend = new PlazaSession()
  const friendHeard = servers.connect(friend, 'lobby')
  friend.sendOAuthTokenLogin(2, 'token2')
  friend.invitePlazaTeamAnswer(teamId, true)
  servers.run()
  expect(friendHeard.at(-1)).toEqual(['InvitePlazaTeamAnswer', 0])
  expect(captainHeard.at(-1)).toEqual(['PlazaTeamMemberCreate', 2])
  // The room has to be chosen again now that the team is full, because the refused choice left the
  // team without a room.
  ask(() => captain.plazaTeamChoiceRoom(PLAIN))
  ask(() => captain.teamGotoRoom(0))
  expect(friendHeard.at(-1)).toEqual(['PlazaTeamGotoRoom', PLAIN])
  ask(() => captain.quitPlazaTeam())
  expect(friendHeard.at(-1)).toEqual(['PlazaTeamDismiss'])
})

test('a team keeps the place of who is away for minutes, however often, and not of who stays away', () => {
  login()
  ask(() => session.createPlazaTeam(218, 2))
  const { teams } = servers.rooms
  // The two absences add up to 400 s, more than the 301 s that cost the place below. So the time
  // must count anew from each loss of the connection.
  for (const _ of [1, 2]) {
    session.close()
    servers.run(200_000)
    expect(teams.of(1)).not.toBeNull()
    login()
  }
  session.close()
  servers.run(301_000)
  expect(teams.of(1)).toBeNull()
})

test('a member who is away is not ready, unless he is in a room', () => {
  const comeIn = () => {
    const friend = new PlazaSession()
    servers.connect(friend, 'lobby')
    friend.sendOAuthTokenLogin(2, 'token2')
    return friend
  }
  const isReady = () => {
    servers.run()
    // 0 is the status of a ready member. `servers.run` comes first so that the captain's client
    // has heard of the latest change.
    return theMyself.getTeam()?.getTeamUser(2).getTeamStatus() === 0
  }
  login()
  ask(() => session.createPlazaTeam(218, 2))
  servers.user(2)
  const friend = comeIn()
  friend.invitePlazaTeamAnswer(servers.rooms.teams.of(1)!.id, true)
  expect(isReady()).toBe(true)
  friend.close()
  expect(isReady()).toBe(false)
  const again = comeIn()
  expect(isReady()).toBe(true)
  // With a connection to a room, the member stays ready although his line to the lobby closes
  // next.
  servers.enter(2, PLAIN)
  again.close()
  expect(isReady()).toBe(true)
})

test('a quiet client keeps its line, a dead one loses it', () => {
  login()
  // The client gets a message every 5 s, so it never asks by itself whether the server is still there.
  const listen = (seconds: number) => {
    for (let passed = 0; passed < seconds; passed += 5) {
      user.add('beans', 1)
      servers.run(5000)
    }
  }
  listen(60)
  expect([session.isConnected(), servers.lobby.visitor(1)?.user]).toEqual([true, user])
  // Only what the client sends gets lost. The updates still reach it, so the client notices
  // nothing and the server has to find out by itself.
  servers.network.decideFate = ({ toServer }) => (toServer ? 'drop' : undefined)
  listen(30)
  expect(servers.lobby.visitor(1)).toBeUndefined()
})

test('no request can do harm', () => {
  login()
  // Logout is left out because it would close the line, and the last check needs a session that
  // still gets an answer.
  servers.scribble(session, 1002, [lmb.LMB_SUB_USER_LOGOUT])
  for (const main of [1005, 1006, 1007, 1008, 1012]) servers.scribble(session, main)
  expect(servers.log).toEqual([])
  expect(ask(() => session.getSystemTime())).toHaveLength(1)
})
