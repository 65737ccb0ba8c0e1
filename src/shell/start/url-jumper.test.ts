import { beforeEach, expect, test, vi } from 'vitest'
import { define } from '../../framework/core/define'
import { ServiceCenter } from '../../framework/core/service-center'
import { ActivityService } from '../../framework/services/activity-service'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { type CrashEvent, TOVI } from '../../sdk/core/service'
import { screens } from '../common/screens'
import { DownloadComp } from '../loading/download-comp'
import { AppManager } from './app-manager'
import { UrlJumper } from './url-jumper'

/** What the links have opened and reported. */
let happened: unknown[]
/** What the check of a game's bundle finds. */
let bundle: 'current' | 'old' | 'busy'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  happened = []
  bundle = 'current'
  // Links that say `gameid=main` are expected to open this game.
  define.GameId = 218
  // Makes a function that records its calls: `note('shop')('wealth')` adds `['shop', 'wealth']`.
  // The `void` makes it return undefined, whatever `push` returns.
  const note =
    (name: string) =>
    (...args: unknown[]) =>
      void happened.push([name, ...args])

  const service = TOVI.Service.instance()
  // Keeps just the code and the level, so that the cases below needn't repeat the other fields of
  // a crash event.
  vi.spyOn(service, 'sendCrashEvent').mockImplementation(({ errorCode, level }: CrashEvent) =>
    note('crash')(errorCode, level),
  )
  vi.spyOn(service, 'dataEvent').mockImplementation((name, fields) => note(name)(fields))
  AppEmbedModule.instance.registAdapter({ openShop: note('shop') } as never)
  // With 'busy', the callback is never called and the result is false, which differs from
  // 'current' only in the missing call. A caller that went by the result alone would enter the
  // game too early.
  vi.spyOn(AppManager.instance, 'checkGame').mockImplementation((_gameId, callback) => {
    if (bundle === 'current') callback?.({ updated: false, success: true })
    if (bundle === 'old') callback?.({ updated: true, success: true })
    return bundle === 'old'
  })
  // Notes the download before it reports completion, so that the order in `happened` shows what
  // waited for what.
  vi.spyOn(DownloadComp, 'show').mockImplementation(async (gameId, onComplete) => {
    note('download')(gameId)
    onComplete()
  })
  // Room 7 is the one room that exists; it belongs to game 218. Another id gives null, which leads
  // to the report C31004004.
  vi.spyOn(theObjectMgr, 'getRoom').mockImplementation(
    (id) => (id === 7 ? { getId: () => 7, getGameId: () => 218 } : null) as never,
  )
  const node = { getName: () => '翻簇' }
  screens.GameTreeHelper = async () =>
    ({ getMainTreeNode: (id: number) => (id === 218 ? node : null), getReliefBrokenLine: () => 0 }) as never
  screens.roomMgr = async () =>
    ({
      // Leaves out the node, which the lookup of game 218 has already proved, and records the
      // remaining arguments.
      startOrTell: (_node: unknown, ...rest: unknown[]) => note('quick start')(...rest),
      enterRoom: note('room'),
    }) as never

  const activities = new ActivityService()
  const activity = (name: string, isActive: boolean) =>
    activities.addActivity({ name, isActive: () => isActive, show: note(name), showWithInfoType: note(name) } as never)
  activity('ActiveStar', true)
  // An inactive activity is refused by `goto_plugin`, but `goto_freewelfare` shows this one all
  // the same. The cases below hold both.
  activity('WelfareCenter', false)
  ServiceCenter.instance.register(activities)
})

test('a link is a command with its parameters', () => {
  // In the third link, "x=1=2" first gives x the value "1", because what follows a second "=" is
  // dropped; the later x then replaces it. A plus sign stays a plus sign, "y" has no value and
  // "=3" no key, so both are left out, while "z=" keeps its empty text. The last link breaks off
  // within a character, so decoding throws and the result is null. `toEqual` ignores that the
  // parameters have no prototype.
  const cases: [url: string, expected: unknown][] = [
    ['qzgame://goto_register', { command: 'goto_register', params: {} }],
    ['qzgame://goto_register?', { command: 'goto_register', params: {} }],
    ['qzgame://a?x=1=2&y&=3&z=&x=%E5%B9%B8+', { command: 'a', params: { x: '幸+', z: '' } }],
    ['qzgame://relief?wealthType=%s&x=1', { command: 'relief', params: { x: '1' } }],
    ['qzgame://?x=1', null],
    ['qzgame://', null],
    ['QZGAME://a', null],
    ['see qzgame://a', null],
    ['qzgame://a?x=%E5%B9', null],
  ]
  for (const [url, expected] of cases) expect([url, UrlJumper.parseUrl(url)]).toEqual([url, expected])
})

test('links open what they name, and report what leads nowhere', async () => {
  const entered = { enter_type: '幸运签到-跳转游戏', game_id: 218, game_name: '翻簇' }
  // The numbers that `scoretype=hpbean`, `playMethod=6` and `roomType=2` must turn into.
  // Parameters arrive as text, so a handler has to convert them.
  const wishes = { scoreType: 3, favPlayMethod: 6, favRoomType: 2 }
  // If a link has both `gameId` and `gameid`, the first spelling wins: 218, not 202. The word
  // "constructor" appears as a scene and as a command, because a careless lookup would find the
  // built-in property of that name. A link with nothing after it must leave no trace in
  // `happened`.
  const cases: [link: string, ...expected: unknown[]][] = [
    ['openShop?shopType=wealth', ['shop', 'wealth']],
    ['goto_recharge', ['shop', 'zb']],
    ['goto_recharge?showLayer=hpbean', ['shop', 'hpbean']],
    [
      `goto_game?gameid=main&fromScene=${encodeURIComponent('幸运签到')}`,
      ['c_enter_game', entered],
      ['quick start', 218, {}, { fromScene: '幸运签到' }],
    ],
    ['goto_game?gameId=218&gameid=202', ['quick start', 218, {}, { fromScene: undefined }]],
    [
      'goto_game?gameid=main&scoretype=hpbean&playMethod=6&roomType=2&fromScene=constructor',
      ['quick start', 218, wishes, { fromScene: 'constructor' }],
    ],
    ['goto_game?fromScene=x', ['crash', 'C31004001', 'error']],
    ['goto_game?gameid=chess', ['crash', 'C31004002', 'error']],
    ['goto_room', ['crash', 'C31004003', 'error']],
    ['goto_room?roomid=9', ['crash', 'C31004004', 'error']],
    ['goto_room?roomid=7', ['room', 7]],
    ['goto_plugin', ['crash', 'C31004005', 'warning']],
    ['goto_plugin?plugin=WelfareCenter', ['crash', 'C31004006', 'warning']],
    ['goto_plugin?plugin=ActiveStar', ['ActiveStar', { fromScene: '' }]],
    ['goto_freewelfare?welfareType=prize', ['WelfareCenter', 'prize']],
    ['goto_register'],
    ['goto_userinfo'],
    ['constructor'],
  ]
  for (const [link, ...expected] of cases) {
    happened = []
    UrlJumper.jump(`qzgame://${link}`)
    // `jump` returns no promise to wait for. The spies need no timers, so their promises have
    // settled by the time `setImmediate` runs.
    await new Promise<void>((done) => setImmediate(done))
    expect([link, ...happened]).toEqual([link, ...expected])
  }
})

test('a game that is out of date is entered after its download', async () => {
  const jump = async () => {
    UrlJumper.jump('qzgame://goto_room?roomid=7')
    await new Promise<void>((done) => setImmediate(done))
  }
  // No answer comes from the check, so the room must stay closed and no download may start.
  bundle = 'busy'
  await jump()
  expect(happened).toEqual([])
  bundle = 'old'
  await jump()
  expect(happened).toEqual([
    ['download', 218],
    ['room', 7],
  ])
})
