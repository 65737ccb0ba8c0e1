/*
 * Presses the hall's buttons as a player would, lets the world's clock run, and checks the
 * windows, texts and room ids that come of it. Each test opens a world of its own, and its steps
 * build on one another: a page stays open until "btn_return", and a balance or switch stays
 * changed. `inTheHall` gives most tests their start, and `thereAndBack` ends a trip to a table
 * with nothing but the hall on the screen, so that the next press finds its button. Slow or
 * failing loads are played by replacing a loader.
 */
import { expect, test, vi } from 'vitest'
import type { UiComponent } from '../src/platform/ui/component'
import type { UiList } from '../src/platform/ui/list'
import { openWorld, type World } from './support/world'

/**
 * Vitest's limit in milliseconds of real time, for the tests that pass it as their last argument.
 * It has nothing to do with the world's clock.
 */
const LONG = 60000

/** A world in the hall after the player's second login, so that nothing is left of his welcome as a newcomer. */
async function inTheHall(): Promise<World> {
  const world = await openWorld()
  await world.login()
  await world.logout()
  await world.login()
  await world.run(500)
  return world
}

/** Waits for the table, returns to the hall, and gives the ids of the room. */
async function thereAndBack(world: World): Promise<{ roomId: number; boxId: number }> {
  const { roomCtrl } = world.app
  await world.player.reach('table')
  // The player can be at the table while the hall's window is still shown. Leaving before it has
  // gone would let the check below pass with a hall that never closed.
  await world.clock.until(() => !world.screen.shown.includes('HallMainComp'))
  // Copied before `exit`, so that the result doesn't depend on what leaving does to the
  // controller.
  const { roomId, boxId } = roomCtrl
  roomCtrl.exit()
  await world.player.reach('hall')
  await world.run(1000)
  expect(world.screen.shown).toEqual(['HallMainComp'])
  return { roomId, boxId }
}

/** Opens a private room for another player, and returns its number. */
function friendsRoom({ server }: World): number {
  // A new account for each call, so that the room never belongs to the player under test. It is
  // made on the server directly, and his app learns of it only by the number.
  const box = server.backend.rooms.openBox(server.backend.accounts.create().user, 218)!
  box.room.openTable(box)
  return box.number
}

const names = (world: World, list: string) => (world.screen.find(list) as UiList).items.map(({ name }) => name)

test(
  'each way from the hall to a table leads back to where the player was',
  async () => {
    const world = await inTheHall()
    const { screen } = world
    expect(screen.text('btn_fast_start.note')).toMatch(/^经典翻簇\..+场$/)
    await screen.press('btn_fast_start')
    expect((await thereAndBack(world)).roomId).toBe(2180012)

    await screen.press('btn_game_2')
    await world.run(1000)
    await screen.pick('list_room_type', 1)
    expect((await thereAndBack(world)).roomId).toBe(2180032)
    // The player came from the page of one game, so he is back on that page, where the buttons of
    // the games are missing, and the quick start now names the variant he played.
    expect(screen.find('btn_game_2')).toBeNull()
    expect(screen.text('btn_fast_start.note')).toBe('不洗牌.初级场')
    await screen.press('btn_fast_start')
    // The quick start chooses the room, so only the variant is checked: 2180032 / 10 rounds down
    // to 218003, as does any id from 2180030 to 2180039.
    expect(Math.floor((await thereAndBack(world)).roomId / 10)).toBe(218003)
    await screen.press('btn_return')

    await screen.press('btn_game_12')
    await screen.pick('listview')
    expect(screen.toast).toContain('暂未开放')
    await screen.press('btn_return')

    await screen.press('btn_game_22')
    await screen.press('btn_Create')
    expect((await thereAndBack(world)).boxId).toBeGreaterThan(0)

    const boxId = friendsRoom(world)
    for (const name of ['btn_game_22', 'btn_Join']) await screen.press(name)
    await world.run(500)
    const keys = (screen.find('list_Num') as UiList).items.map(({ title }) => title)
    // The keys are found by their titles, whatever their order on the pad. Nothing confirms the
    // number: the last digit takes the player into the room.
    for (const digit of String(boxId)) await screen.pick('list_Num', keys.indexOf(digit))
    expect((await thereAndBack(world)).boxId).toBe(boxId)

    world.user.change({ beans: 10 })
    // Lets the messages about the new balance be handled first. Otherwise the app could still
    // judge the press by the old one.
    await world.settle()
    await screen.press('btn_fast_start')
    await world.run(500)
    expect([world.place, screen.message]).toEqual(['hall', expect.stringContaining('金币不足')])
  },
  LONG,
)

test(
  'an invitation in the address leads into its private room, but only once',
  async () => {
    const world = await inTheHall()
    const { screen, app } = world
    const returnWith = async (boxId: string) => {
      await world.logout()
      app.host.facts.launchQuery = { boxId }
      await world.login()
      await world.run(1000)
    }
    // This value isn't a plain number, so no question may appear, since the question repeats the
    // number in its text.
    await returnWith('1[url=x]')
    expect(screen.message).toBe('')

    const boxId = friendsRoom(world)
    await returnWith(String(boxId))
    expect(screen.message).toBe(`检测到好友房链接，包厢号：${boxId}，是否加入？`)
    await screen.press('btn_agree')
    expect((await thereAndBack(world)).boxId).toBe(boxId)
    // The query is emptied once it has been used, so that a later login doesn't ask again.
    expect(app.host.facts.launchQuery).toEqual({})
  },
  LONG,
)

test('a newcomer who follows an invitation is asked about it before he is welcomed into another game', async () => {
  const world = await openWorld()
  const { screen, app } = world
  world.welcomeNewcomers()
  app.host.facts.launchQuery = { boxId: '123456' }
  await world.login()
  // The question stays unanswered for ten seconds. That the player is still in the hall afterwards
  // shows that no welcome has taken him to a table in the meantime.
  await world.run(10000)
  expect([world.place, screen.message]).toEqual(['hall', expect.stringContaining('123456')])
  await screen.press('btn_close')
  await world.run(1000)
  expect(screen.shown).toContain('NewUserSupplementRegistComp')
})

test('other settings show contests, the entertainment hub with its badge, and a room for novices', async () => {
  const world = await inTheHall()
  const { screen, app } = world
  // Imported after the world has been opened. When modules are reset, as `forgetModules` does, a
  // copy imported earlier is a different one from the app's, and changes to its singletons
  // wouldn't reach the app.
  const { BaseActivity } = await import('../src/hall/common/base-activity')
  const { RedTip } = await import('../src/shell/common/red-tip')
  const { AppConfigMgr } = await import('../src/shell/common/app-config-mgr')
  const { theObjectMgr } = await import('../src/net/lobby/model/object-mgr')
  const { GameDefine } = await import('../src/net/defs/game-define')
  const { descendantsOf, getRawRoomInfo, isRoom } = await import('../src/hall/rooms/node-props')
  const { TOVI } = await import('../src/sdk/core/service')
  // The spy passes calls on and merely records them. It must be in place before the hall is shown
  // again, as the check of the events expects exactly one such entry.
  const events = vi.spyOn(TOVI.Service.instance(), 'dataEvent')
  expect([screen.find('btn_game_10'), screen.find('btn_game_20')]).toEqual([null, null])

  const hub = new BaseActivity('JoyCenter')
  const tip = new RedTip(0)
  hub.getRedTip = () => tip
  hub.show = vi.fn()
  app.ServiceCenter.instance.getService('ActivityService')!.addActivity(hub)
  app.configMgr.appSwitch.race = true
  app.mvc.send('show_hall_main')
  expect(screen.find('btn_game_10.dot')).toBeNull()
  // The hall isn't shown again between the two checks, so the badge has to follow the tip by
  // itself.
  tip.showRedPoint()
  expect(screen.find('btn_game_10.dot')).not.toBeNull()
  expect(events.mock.calls.filter(([name]) => name === 'c_enter_main_hall').map(([, fields]) => fields)).toMatchObject([
    { game_location: '1,2,3,22,12,10,20', recommend_embedded: '争上游' },
  ])
  for (const name of ['btn_game_10', 'btn_game_20']) await screen.press(name)
  expect(hub.show).toHaveBeenCalledWith({ fromScene: '大厅首页' })
  expect(screen.toast).toContain('暂未开放')

  const noviceOpen = { odd: true, even: true }
  vi.spyOn(AppConfigMgr.instance, 'getNoviceConfig').mockReturnValue({ noviceGameCount: 10, noviceOpen })
  const forNovices = descendantsOf(theObjectMgr.getGameTreeNodeByGameId(218)!).find(
    (node) => isRoom(node) && getRawRoomInfo(node)?.getId() === 2180012,
  )!
  // Set on this one node, where it hides the method of its class. The other rooms keep their own
  // answers, and this one says no to any other option.
  forNovices.hasOption = (option) => option === GameDefine.GT_NODE_OPT_FLAG_NEW
  await screen.press('btn_game_1')
  await world.run(1000)
  await screen.pick('list_room_type', 2)
  expect((await thereAndBack(world)).roomId).toBe(2180012)
  await screen.pick('list_switcher', 1)
  await screen.pick('list_room_type', 1)
  expect((await thereAndBack(world)).roomId, 'a variant without a room for novices').toBe(2180032)
})

test('a window whose code loads slowly shows a wait, and one whose code fails to load a message', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, clock } = world
  const { screens } = await import('../src/shell/common/screens')
  const load = screens.UserInfoMainComp
  // The 2500 ms count from here on the world's clock. After 2000 the load is still pending and the
  // wait shows; after 1000 more it has failed, and the wait must be gone.
  const failing = new Promise<never>((_, fail) => clock.setTimeout(() => fail(new Error('offline')), 2500))
  // Let the clock go on while the code loads. Usually it stands still.
  vi.spyOn(clock, 'hold').mockImplementationOnce((work) => work)
  screens.UserInfoMainComp = () => failing
  await screen.press('label_mask_head')
  await world.run(2000)
  expect(screen.shown).toContain('WaitingComp')
  await world.run(1000)
  expect([screen.toast, screen.isCovered]).toEqual(['加载失败，请稍后重试', false])

  screens.UserInfoMainComp = load
  await screen.press('label_mask_head')
  await world.run(500)
  expect(screen.shown).toContain('UserInfoMainComp')
})

test(
  'the bars show who plays, what he owns and what waits for him',
  async () => {
    const world = await inTheHall()
    const { screen, app, user } = world
    user.change({ nickname: '月下听竹又一年', beans: 1285000 })
    await world.settle()
    // Seven characters are cut to six and dots, and 1285000 / 10000 gives 128.5 with the sign for
    // ten thousand.
    expect(['txt_name', 'happybean'].map(screen.text)).toEqual(['月下听竹又一...', '128.5万'])

    const opened: string[] = []
    for (const name of ['Task', 'DailySurprise', 'PiggyBank'])
      app.ServiceCenter.instance.getService('ActivityService')!.getActivity(name)!.show = (data) =>
        opened.push(`${name} ${data?.fromScene}`)
    // "Task" is pressed twice but may open once, so four presses leave three entries in `opened`.
    for (const name of ['listview.Task.btn', 'listview.Task.btn', 'DailySurprise', 'list.PiggyBank.btn'])
      await screen.press(name)
    expect(opened).toEqual(['Task 大厅下方icon', 'DailySurprise 大厅轮播广告页', 'PiggyBank 大厅左侧icon'])
    expect(names(world, 'comp_top_info.list')).toEqual(['Activity', 'WelfareCenter'])
    await screen.press('btn_game_1')
    expect(names(world, 'comp_top_info.list')).toEqual(['MonthCard', 'ComerWelfare', 'NewFirstRecharge'])
    await screen.press('btn_return')

    const row = await app.AppEmbedModule.instance.getActivityListComp('result', 1, 218)
    expect(row?.getChild<UiList>('listView')?.items.map(({ name }) => name)).toEqual(['NewFirstRecharge', 'PiggyBank'])

    app.configMgr.appSwitch.eightwild = false
    app.mvc.send('show_hall_main')
    expect([screen.find('btn_game_3'), screen.text('btn_game_11')]).toEqual([null, '争上游'])
  },
  LONG,
)

test(
  'a VIP sees his level and his gifts, and gets the decorations that he has missed unless his VIP has expired',
  async () => {
    const world = await inTheHall()
    const { screen, user } = world
    const vip = (await import('../src/hall/services/vip/aristocrat-module')).AristocratModule.instance
    const [pack] = (await import('../src/shell/common/app-config-mgr')).AppConfigMgr.instance.getShopMallItems(
      'hpbean3',
    )
    // The points are set to what the level needs, so that both agree. The default expiry lies
    // ahead, while an expiry of 1 has long passed.
    const become = async (level: number, expiry = 2 ** 32) => {
      user.changeVip({ level, point: vip.getLevelNeedPoint(level), expiry })
      await world.settle()
    }
    const claim = async () => {
      // Asked for twice in a row on purpose: a decoration must still arrive once, so the counts
      // below are 1 and not 2.
      vip.autoRetroactivePurchase()
      vip.autoRetroactivePurchase()
      await world.run(2000)
      return [20201101, 20201102, 20201103].map((id) => user.itemCount(id))
    }
    const badge = screen.find('loader_vip') as UiComponent
    expect(screen.find('comp_top_info.img_redTips')).toBeNull()

    await become(3)
    expect(badge.getChild('badge')?.icon).toBe('ui://aristocrat/vip_3')
    expect(screen.find('comp_top_info.img_redTips')).not.toBeNull()
    expect(vip.getShopBeanAristocratInfo()).toEqual({ level: 8, percentage: 5 })
    expect(vip.getShopBeanExtraReward(pack!)).toBeNull()

    // The expired VIP comes first, because after a successful claim the counts could no longer
    // show that he gets nothing.
    await become(11, 1)
    expect([badge.grayed, await claim()]).toEqual([true, [0, 0, 0]])
    await become(11)
    expect([badge.grayed, await claim()]).toEqual([false, [1, 1, 0]])
    // The extra is a fifth at this level: a price of 10 would give 10 * 20000 * 0.2 = 40000. At
    // level 3 the same pack had none.
    expect(vip.getShopBeanExtraReward(pack!)?.itemNum).toBe(pack!.getPrice()[0] * 20000 * 0.2)
  },
  LONG,
)

test(
  'a hall that loads slowly does not open over the table, and one that fails to load can be tried again',
  async () => {
    const world = await inTheHall()
    const { screen, app } = world
    const { FuiPackageManager } = await import('../src/framework/ui/fui-package-manager')
    const { HallMainComp } = await import('../src/hall/main/hall-main-comp')
    // Keeps the real method, bound to its class, before the spy replaces it. Calling it by name
    // inside the spy would call the spy again without end.
    const ensure = FuiPackageManager.ensurePackages.bind(FuiPackageManager)
    let delay = (): Promise<unknown> => new Promise((done) => world.clock.setTimeout(() => done(null), 20000))
    vi.spyOn(FuiPackageManager, 'ensurePackages').mockImplementation(async (packs) => {
      // Compares the array itself, not its contents, so that only the hall's own request is held
      // up and other windows load as usual.
      if (packs === HallMainComp.PACKS) await delay()
      return ensure(packs)
    })
    await world.logout()
    await world.login()
    await world.enterRoom(2180012)
    // Longer than the delay of 20000, so the hall's load has ended while the player sits at the
    // table. Its late result must not open the window there.
    await world.run(21000)
    expect(screen.shown).not.toContain('HallMainComp')

    delay = () => Promise.reject(new Error('offline'))
    app.roomCtrl.exit()
    await world.clock.until(() => screen.message === '大厅加载失败，请重试')
    // Loading has to work again before the button is pressed, because the press starts the next
    // try at once.
    delay = async () => {}
    await world.run(500)
    await screen.press('btn_agree')
    await world.run(500)
    expect(screen.shown).toEqual(['HallMainComp'])
  },
  LONG,
)
