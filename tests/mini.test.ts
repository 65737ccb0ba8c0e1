/*
 * Plays the mini-game build from the player's side: tests press components by name, let the
 * world's clock run, and compare what the screen shows with what the server's backend holds. Most
 * of them start with one of two helpers that log a newcomer in, the second also taking him past
 * consent and guide. Lost, slow or cut connections come from `world.trouble`, a function that is
 * asked about each passage and answers with a delay, 'drop' or undefined, and from
 * `network.cut()`. The order matters: the facts of the host and the mocks must be set before the
 * clock runs on to the step that reads them.
 */
import { expect, test, vi } from 'vitest'
import type { FuiWinComp } from '../src/framework/ui/fui-win-comp'
import { ServerConfig } from '../src/net/core/client-session'
import { PlazaSession } from '../src/net/lobby/plaza-session'
import { useSockets } from '../src/platform/io/socket'
import type { UiList } from '../src/platform/ui/list'
import { rewardsShown } from './support/buyer'
import { openWorld, type World } from './support/world'

/** Opens the mini-game for a newcomer, who is then asked for his consent in the hall. */
async function arrive(prepare?: (world: World) => unknown): Promise<World> {
  // `prepare` runs after the build is chosen and before the login, so whatever it patches or sets
  // is in place when the app logs in.
  const world = await openWorld()
  await world.useMiniBuild()
  await prepare?.(world)
  await world.login()
  await world.run()
  return world
}

/**
 * Consents, opens the first game and returns at once. The tests that start here find the plain
 * hall, with neither the question of consent nor the guide in the way.
 */
async function pastTheGuide(prepare?: (world: World) => unknown): Promise<World> {
  const world = await arrive(prepare)
  for (const name of ['agree_btn', 'btn_game_1', 'btn_return']) await tap(world, name)
  return world
}

/**
 * The pause lets the screen react before the next step looks at it. A test that needs two presses
 * without time between them calls `screen.press` directly. `press` rejects when the button can't
 * be pressed, so a wrong path fails here.
 */
async function tap(world: World, name: string): Promise<void> {
  await world.screen.press(name)
  await world.run(600)
}

const sdk = async () => (await import('../src/sdk/core/service')).TOVI.Service.instance()

/** Another player, who has no app but only a line to the lobby. */
async function friendOf(world: World, nickname: string) {
  const { accounts } = world.server.backend
  const account = accounts.create()
  account.user.change({ nickname })
  // The friend's session must use the world's network, so this comes before it connects. His
  // messages then pass through the same simulated lobby as those of the app.
  useSockets(world.network.open)
  const session = new PlazaSession()
  // No app drives this session, so it is updated by hand: 30 rounds of 20 ms, 600 ms in all for a
  // request and its answer. The app under test moves on during the same time.
  const act = async (request: (session: PlazaSession) => unknown) => {
    request(session)
    for (let step = 0; step < 30; step++) {
      await world.run(20)
      session.update(0)
    }
  }
  session.addServerConfig(new ServerConfig('lobby', 'ws://127.0.0.1', 6004))
  // Connecting gets its own `act`, so that the line has had time to open before the token is sent.
  await act(() => session.connect(0))
  await act(() => session.sendOAuthTokenLogin(account.user.id, accounts.login(account).oauth_token))
  return { user: account.user, act }
}

test('a newcomer consents, is guided to his first hand, invites a friend and comes back', async () => {
  const world = await arrive((world) => world.welcomeNewcomers())
  const { screen, table, app } = world
  await tap(world, 'pricacy_btn')
  expect(screen.shown).toEqual(['HallMiniMainComp', 'ComplianceComp', 'ProtocolTipComp'])
  await tap(world, 'btn_close')
  await tap(world, 'agree_btn')

  // While the guide is on, the quick start can't be pressed; only then does the next tap prove
  // that the guided button works.
  await expect(screen.press('btn_fast_start')).rejects.toThrow()
  await tap(world, 'btn_game_1')
  expect(screen.shown.at(-1)).toBe('NewUserSupplementRegistComp')
  await tap(world, 'btn_goto')
  await world.player.reach('table')
  // The player acts only until the first hand has ended, then just waits for the exit button. The
  // bound of 3000 rounds of 300 ms, 15 minutes of the world's time, keeps a stuck table from
  // looping for ever.
  for (let step = 0; step < 3000 && !screen.find('btn_Exit'); step++) {
    if (table.ends.length === 0) table.act()
    await world.run(300)
  }
  await world.run(3000)
  for (const name of ['btn_Exit', 'btn_menu', 'exit']) await tap(world, name)
  await world.player.reach('hall')
  await world.run()
  if (screen.find('btn_return')) await tap(world, 'btn_return')

  const copied: string[] = []
  app.host.facts.address = 'http://page/mini.html'
  // `push` returns the new length, so the comparison yields true and the app takes the copying for
  // a success.
  app.host.actions.copyText = async (text) => copied.push(text) > 0
  await tap(world, 'btn_game_21')
  await tap(world, 'btn_Start')
  expect(screen.toast).toBe('邀请队友后才可开始游戏')
  await tap(world, 'btn_invite')
  const teamId = new URL(copied[0]!.split(' ').at(-1)!).searchParams.get('teamId')!
  const friend = await friendOf(world, '[b]阿福')
  await friend.act((session) => session.invitePlazaTeamAnswer(teamId, true))
  expect(screen.text('comp_Member1.txt_Nickname')).toBe('[b]阿福')

  // `user` is the server's own record, so the friend becomes too poor without doing anything
  // himself. The 3000 ms give the news time to reach the captain's app before he presses start.
  friend.user.change({ beans: 999 })
  await world.run(3000)
  await tap(world, 'btn_Start')
  expect(screen.toast).toBe('[b]阿福金币不足')
  await tap(world, 'btn_KickOut')
  // The alert must hold a backslash before the bracket, while the label and the toast above show
  // the nickname as it is. A name that looks like markup must stay readable in each of them.
  expect(screen.message).toMatch(/【\\\[b]阿福】/)
  await tap(world, 'btn_agree')
  expect(screen.find('comp_Member1.txt_Nickname')).toBeNull()

  await tap(world, 'btn_return')
  await tap(world, 'btn_agree')
  expect([app.mySelf.inTeam, screen.shown]).toEqual([false, ['HallMiniMainComp']])
  await tap(world, 'listview.Setting.btn')
  expect(screen.shown.at(-1)).toEqual('MiniSettingComp')
})

test('a link leads into a team; nobody is in a team without seeing it, or waits for ever to leave it', async () => {
  const world = await openWorld()
  const { screen, app } = world
  await world.useMiniBuild()
  const captain = await friendOf(world, '队长')
  await captain.act((session) => session.createPlazaTeam(218, 2))
  const { teams } = world.server.backend.rooms
  // The link has to be in place before the login, because the app reads it on its way to the hall.
  app.host.facts.launchQuery = { teamId: teams.of(captain.user.id)!.id }
  world.welcomeNewcomers()
  await world.login()
  await world.run()
  // The player joins only after his consent, because the team's captain could take him to a table.
  expect(app.mySelf.inTeam).toBe(false)
  await tap(world, 'agree_btn')
  expect([screen.shown, screen.find('btn_Start')]).toEqual([['HallMiniMainComp'], null])
  expect(screen.text('text_teammatetips')).toMatch(/1000金币.*等待队长开始游戏/)
  // A member is out at the first press. The captain, further down, has to confirm with
  // `btn_agree`.
  await tap(world, 'btn_return')
  expect([screen.toast, teams.of(world.user.id)]).toEqual(['您已离开队伍', null])
  // The guide for newcomers has waited until he left the team.
  expect(screen.find('n21')).not.toBeNull()
  await tap(world, 'btn_game_1')
  ;(screen.top as FuiWinComp).closeWin()
  await tap(world, 'btn_return')

  // With 1000 ms for each message, a request and its answer take 2000 ms. Both presses below come
  // before that, so he leaves a team that the app hasn't heard of yet. Afterwards app and server
  // must agree that there is none.
  world.trouble = ({ kind }) => (kind === 'message' ? 1000 : undefined)
  await screen.press('btn_game_21')
  await screen.press('btn_return')
  await world.run(5000)
  expect([app.mySelf.inTeam, !!teams.of(world.user.id)]).toEqual([false, false])

  // The lobby has made a team, but its answer is lost. When the app has reconnected, the player is shown his team.
  world.trouble = ({ kind, toServer }) => (kind === 'message' && !toServer ? 'drop' : undefined)
  await screen.press('btn_game_21')
  await screen.press('btn_return')
  // Long enough for the request to arrive and the team to be made. The trouble must end before the
  // cut, or the answers after the reconnection would be lost too.
  await world.run(500)
  world.trouble = null
  world.network.cut()
  await world.run(5000)
  expect([!!teams.of(world.user.id), !!screen.find('btn_Start')]).toEqual([true, true])
  await tap(world, 'btn_return')
  await tap(world, 'btn_agree')

  await tap(world, 'btn_game_21')
  await world.run(3000)
  await tap(world, 'btn_return')
  // Set only after the question is open, so that what gets lost is the request to leave. The
  // screen is covered while the app waits, and must be free again 5000 ms later although the
  // server still has him in the team.
  world.trouble = ({ toServer }) => (toServer ? 'drop' : undefined)
  await tap(world, 'btn_agree')
  expect(screen.isCovered).toBe(true)
  await world.run(5000)
  expect([screen.isCovered, !!screen.find('btn_game_21')]).toEqual([false, true])
  // The lobby has never got his request to leave. The app repeats it when it has reconnected.
  world.trouble = null
  world.network.cut()
  await world.run(5000)
  expect([teams.of(world.user.id), !!screen.find('btn_game_21')]).toEqual([null, true])

  // The first captain has been silent for so long that the server has ended his team.
  await world.run(310_000)
  expect(!!teams.of(captain.user.id)).toBe(false)
})

test.each([
  ['has expired', false, 0, true],
  ['is answered slowly', true, 300, false],
  ['is never answered', true, 60_000, true],
])('when the link to a team %s, popups open unless the player sees his team', async (_, isValid, delay, hasPopups) => {
  const world = await pastTheGuide()
  const { accounts, rooms } = world.server.backend
  // No team has been made in this world, so 'T1' leads nowhere, as an expired link would.
  const teamId = isValid ? rooms.teams.create(accounts.create().user).id : 'T1'
  await world.open()
  world.app.host.facts.launchQuery = { teamId }
  // The app clears the id from the query when it takes up the link, which makes the empty query
  // the sign that joining has begun.
  const isJoining = () => !world.app.host.facts.launchQuery.teamId
  // Messages before the joining take 300 ms, so that the login gets through even in the last case.
  // From then on `delay` applies: 60,000 ms outlasts the 9000 ms that the test waits, so that
  // answer never comes.
  world.trouble = ({ kind }) => (kind === 'message' && delay > 0 ? (isJoining() ? delay : 300) : undefined)
  // The spy belongs to the app just opened, and has to be there before the joining starts, or an
  // early popup would go uncounted.
  const popups = vi.spyOn(world.app.ServiceCenter.instance.getService('PopupService')!, 'startPopup')
  await world.clock.until(isJoining)
  await world.run(9000)
  expect([popups.mock.calls.map(([scene]) => scene), !!world.screen.find('comp_Member0')]).toEqual([
    hasPopups ? ['signInPlaza'] : [],
    !hasPopups,
  ])
})

test.each(['app', 'mini-game'])('a player in a team who opens the %s is shown how to leave the team', async (build) => {
  const world = await openWorld()
  const { teams } = world.server.backend.rooms
  await world.login()
  // The team is made on the server behind the app's back, so only the next opening can tell the
  // app about it.
  teams.create(world.user)
  await world.open()
  if (build !== 'app') await world.useMiniBuild()
  await world.run(10_000)
  // The app asks by itself whether to leave; in the mini-game the player first presses return.
  if (build !== 'app') await tap(world, 'btn_return')
  await tap(world, 'btn_agree')
  expect([world.app.mySelf.inTeam, teams.of(world.user.id), world.screen.message]).toEqual([false, null, ''])
})

test.each(['app', 'mini-game'])('the %s tells a player in a team when a link leads to another team', async (build) => {
  const world = await openWorld()
  const { accounts, rooms } = world.server.backend
  await world.login()
  const [own, other] = [world.user, accounts.create().user].map((user) => rooms.teams.create(user).id)
  if (build !== 'app') await world.useMiniBuild()
  const toasts = []
  // His own team's link must pass without a word, and the other one must bring the toast. Each
  // gets a newly opened app, so no toast is left over from the round before.
  for (const teamId of [own!, other!]) {
    await world.open()
    world.app.host.facts.launchQuery = { teamId }
    await world.clock.until(() => world.place === 'hall')
    await world.run(1500)
    toasts.push(world.screen.toast)
  }
  expect(toasts).toEqual(['', '组队失败，已在队伍中'])
})

test('without its configuration the mini-game says so once, logs nobody in, and restarts', async () => {
  const world = await openWorld()
  await world.useMiniBuild()
  const { ResLoader } = await import('../src/framework/core/res-loader')
  // Every attempt fails, not just the first, so a single alert after 5000 ms shows that the app
  // doesn't pile them up.
  vi.spyOn(ResLoader.instance, 'loadDir').mockRejectedValue(new Error('offline'))
  await world.clock.until(() => !!world.screen.find('agree_btn'))
  await tap(world, 'agree_btn')
  await world.run(5000)
  expect([world.screen.shown, world.screen.message]).toEqual([
    ['LoadingMiniComp', 'AlertComp'],
    '网络异常，配置加载失败，请检查网络后重试',
  ])
  await tap(world, 'btn_agree')
  expect(world.isClosed).toBe(true)
})

test('a loading screen that fails to load can be tried again', async () => {
  const world = await openWorld()
  await world.useMiniBuild()
  const { LoadingScene } = await import('../src/shell/start/loading-scene')
  // Only the first mount fails. The login can go on with the second, and the trail keeps the
  // message that the player read in between.
  vi.spyOn(LoadingScene, 'mount').mockRejectedValueOnce(new Error('offline'))
  await world.login()
  expect(world.player.trail).toContain('“资源加载失败，请检查网络后重试”')
})

test('the app closes when a player refuses his consent, and the guide is shown only once', async () => {
  const world = await arrive()
  await tap(world, 'refuse_btn')
  expect(world.isClosed).toBe(true)
  // The refusal has stored no consent, so the first round asks again. He never follows the guide
  // in it, yet the second round shows neither guide nor question: having seen it is enough.
  for (const isFirst of [true, false]) {
    await world.open()
    await world.login()
    await world.run()
    if (isFirst) await tap(world, 'agree_btn')
    expect([world.screen.shown, !!world.screen.find('n21')]).toEqual([['HallMiniMainComp'], isFirst])
  }
})

test('relief is free twice, then costs a video, and is refused while there are coins in the bank', async () => {
  const world = await pastTheGuide()
  const { screen, user, app } = world
  const { AppAds } = await import('../src/shell/common/app-ads')
  const video = vi.spyOn(AppAds, 'watchRewardVideo')
  const goBroke = async () => {
    user.change({ beans: 300 })
    await world.run(500)
    app.AppEmbedModule.instance.showRelief({})
    await world.run()
  }
  // Needs an open relief window and leaves a new one open, so claims can follow each other. The
  // promised amount is read first, because the window may be gone after the purchase.
  const claim = async () => {
    const promised = screen.text('relife_reward_name')
    await tap(world, 'relife_buy')
    await world.run()
    expect([rewardsShown(world), user.profile.beans > 300]).toEqual([[`${promised} 金币`], true])
    await tap(world, 'btn_ok')
    await goBroke()
  }
  await goBroke()
  expect(screen.text('tip')).toBe('今日剩余5次')
  await claim()
  await claim()
  expect([screen.text('tip'), video.mock.calls]).toEqual(['今日剩余3次', []])
  // The first video is broken off and brings nothing; those after it succeed. `mockClear` below
  // forgets the calls but keeps this behaviour.
  video.mockResolvedValueOnce({ success: false, reason: 'closed' }).mockResolvedValue({ success: true })
  await tap(world, 'relife_buy')
  expect([screen.toast, user.profile.beans]).toEqual(['广告未完成，未获得奖励', 300])
  await claim()
  // The coins come although the answer is lost. So the next press must not play a video for relief that isn't needed.
  video.mockClear()
  world.trouble = ({ kind, url }) => (kind === 'reply' && /mall_item/.test(url) ? 'drop' : undefined)
  await tap(world, 'relife_buy')
  await world.run(20000)
  world.trouble = null
  if (screen.find('relife_buy')) await tap(world, 'relife_buy')
  expect([video.mock.calls.length, !!screen.find('relife_buy'), user.profile.beans > 300]).toEqual([1, false, true])
  await goBroke()
  app.ServiceCenter.instance.getService('ActivityService')?.getActivity('WelfareCenter')?.show()
  await world.run()
  // Of five, two were free, one came after a video and one came although its answer was lost: 5 -
  // 4 = 1. The broken-off video hasn't used one up.
  expect((screen.find('list_item') as UiList).items[0]?.getChild('btn_welfare')?.text).toBe('剩余1次')
  await tap(world, 'btn_close')
  app.ShareDataMgr.instance.assetBankHbBalance = 1
  await tap(world, 'relife_buy')
  expect(screen.message).toEqual(expect.stringMatching(/^保险箱有可用金币/))
})

test('in a mini-game host the entries avoid its menu, banners take turns, and the host draws the friends', async () => {
  const posted: unknown[] = []
  // `getUserSetting` hands out this same object, so changing it later in the test is how the
  // player grants the permission.
  const auth = { friendInteraction: false }
  const navigateToMiniProgram = vi.fn()
  const world = await pastTheGuide(async () => {
    const { UserInfoSyncHelper } = await import('../src/framework/ui/user-info-sync-helper')
    UserInfoSyncHelper.isSupported = () => true
    Object.assign(await sdk(), {
      navigateToMiniProgram,
      getMenuBoundingRect: () => ({ left: 1184, right: 1344, top: 22, bottom: 82, width: 160, height: 60 }),
      getOpenDataContext: () => ({ canvas: { toDataURL: () => '' }, postMessage: posted.push.bind(posted) }),
      getUserSetting: async () => ({ auth }),
    })
  })
  const { screen, app } = world
  const entries = screen.find('comp_top_info.list')!
  // The right edge stays left of 1184, where the host's menu begins.
  expect(entries.x + entries.width).toBe(1150)

  await tap(world, 'wx_sync_btn')
  expect(screen.shown.at(-1)).toBe('UserInfoMainComp')
  await tap(world, 'btn_close')

  const banners = screen.find('listBanner') as UiList
  const last = banners.numItems - 1
  // Waiting for the last page, the first and the last again proves that the banners start over
  // after the end. The bound grows with their number.
  for (const page of [last, 0, last]) await world.clock.until(() => banners.page === page, 4000 * last)
  await world.run(600)
  await screen.pick('listBanner', last)
  expect(navigateToMiniProgram.mock.calls[0]?.[0]).toEqual({ appId: 'more-games' })

  await tap(world, 'btn_game_21')
  auth.friendInteraction = true
  await world.run(2000)
  // Two touches at different heights, but the list below has a single 'Click': just one of them
  // may reach the host.
  for (const y of [80, 120]) {
    const at = screen.find('ldr_Canvas')!.localToGlobal(300, y)
    app.input.touchBegin(0, at.x, at.y)
    app.input.touchEnd(0, at.x, at.y)
  }
  await tap(world, 'btn_return')
  await tap(world, 'btn_agree')
  // Arrays must match in length too, so these four messages are all that was posted, in this
  // order: no permission at first, the friends once it is granted, the touch, and hiding when he
  // leaves.
  expect(posted).toMatchObject(['NoAuth', 'Show', 'Click', 'Hide'].map((action) => ({ action: `Team2v2${action}` })))
})
