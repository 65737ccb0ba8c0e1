/*
 * Turns a link's command and parameters into an action: opens the shop or a screen, shows an
 * activity, or enters a game or room. `UrlCommond` maps each command to its handler, which gets
 * the parameters as texts, any of which may be missing. The handlers for games and rooms look up
 * their target and then go through `enterUpdated`, so that an update of the game comes before the
 * entry. For games, rooms and plugins, a missing parameter or unknown target ends in `fail`.
 */
import { define } from '../../framework/core/define'
import { Severity } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { type ActivityNamed, activeActivity, getActivity } from '../../framework/services/activity-service'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { GameDefine } from '../../net/defs/game-define'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { loadScreen, openScreen } from '../common/screens'
import { DownloadComp } from '../loading/download-comp'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../report/trace'
import { AppManager } from './app-manager'

export type LinkParams = Readonly<Record<string, string | undefined>>

export type LinkHandler = (params: LinkParams) => unknown

/** The scene that the analytics get for a link into a game. The keys are the values of the link's `fromScene`. */
const ENTER_SCENES = new Map([
  ['幸运签到', EnterScene.LuckSign],
  ['新手-马上开局', EnterScene.NewStart],
  ['新手补充-收下奖励', EnterScene.NewSupplement],
  ['八红桃引导', EnterScene.EightWildsGuide],
  ['八红桃福卡', EnterScene.EightWilds],
])

/**
 * A `scoretype` that isn't listed gives undefined, and `gotoGame` then leaves this wish out.
 */
const SCORE_TYPES = new Map([
  ['wealth', GameDefine.ST_WEALTH],
  ['hpbean', GameDefine.ST_HAPPYBEAN],
])

/** Reports a link that can't be opened. */
function fail(code: CrashErrorCode, text: string, level = Severity.Error): void {
  // Returns nothing, so that a handler can report and end with `return fail(...)`. The level
  // applies only to the report; the log entry is an error in either case.
  const message = `[UrlCommond] ${text}`
  reportFault(CrashDef.xvGotoUrlFail, code, message, level)
  logger.error(message)
}

/** The number with which a text begins; undefined if the text doesn't begin with a number. */
function wholeNumber(text = ''): number | undefined {
  // '12abc' gives 12 and '0' gives 0, but 'abc', '-3' and a missing text give undefined. Callers
  // must tell 0 from undefined.
  const digits = /^\d+/.exec(text)?.[0]
  return digits === undefined ? undefined : Number(digits)
}

/** Enters the game. If there is an update for the game, installs the update first. */
function enterUpdated(gameId: number, enter: () => void): void {
  // `enter` may run after this function has returned: from this callback if nothing was updated,
  // or through the download screen if an update is under way.
  const isUpdating = AppManager.instance.checkGame(gameId, ({ updated }) => {
    if (!updated) enter()
  })
  if (isUpdating) DownloadComp.show(gameId, enter)
}

const gotoGame: LinkHandler = async (params) => {
  const { gameId, gameid, fromScene, scoretype = '', playMethod, roomType } = params
  // An empty `gameId` gives way to `gameid`. The check below catches only links without either
  // key; empty texts go on and fail at the node check.
  const wanted = gameId || gameid
  if (gameId === undefined && gameid === undefined) {
    const text = `GotoGame params.gameId and params.gameid are both undefined, params=${JSON.stringify(params)}`
    return fail(CrashErrorCode.GotoGameIdUndefined, text)
  }
  const id = wanted === 'main' ? define.GameId : wholeNumber(wanted)
  const [tree, roomMgr] = await Promise.all([loadScreen('GameTreeHelper'), loadScreen('roomMgr')])
  const node = id === undefined ? null : tree.getMainTreeNode(id)
  // Refuses the id 0 too, whatever the tree holds for it.
  if (!id || !node) {
    const text = `GotoGame treeNode not found, gameId=${id}, commondGameId=${wanted}`
    return fail(CrashErrorCode.GotoGameNodeNotFound, text)
  }
  // Links from scenes that aren't listed enter the game without a trace. The trace goes out before
  // the update check, so it doesn't prove that the player got in.
  const scene = ENTER_SCENES.get(fromScene ?? '')
  if (scene) Trace.logEnterGame(makeEnterType(scene, EnterAction.JumpGame), id, node.getName() ?? '')
  const wishes = {
    scoreType: SCORE_TYPES.get(scoretype),
    favPlayMethod: wholeNumber(playMethod),
    favRoomType: wholeNumber(roomType),
  }
  // Keeps only what the link states. With `playMethod` '3' and no `roomType`, the options contain
  // `favPlayMethod` 3 and no key `favRoomType`. A '0' stays as 0, because only undefined is
  // dropped.
  const given = Object.entries(wishes).filter(([, value]) => value !== undefined)
  const options = Object.fromEntries(given)
  enterUpdated(id, () => roomMgr.startOrTell(node, id, options, { fromScene }))
}

const gotoRoom: LinkHandler = async (params) => {
  const { roomid } = params
  if (roomid === undefined) {
    const text = `GotoRoom params.roomid is undefined, params=${JSON.stringify(params)}`
    return fail(CrashErrorCode.GotoRoomIdUndefined, text)
  }
  // A text that doesn't begin with a number is looked up as room 0.
  const room = theObjectMgr.getRoom(wholeNumber(roomid) ?? 0)
  if (!room) return fail(CrashErrorCode.GotoRoomInfoNotFound, `GotoRoom roomInfo not found, roomId=${roomid}`)
  const roomMgr = await loadScreen('roomMgr')
  // Checks for updates of the game that the room itself names, since the link gives only the room.
  enterUpdated(room.getGameId(), () => roomMgr.enterRoom(room.getId()))
}

const gotoPlugin: LinkHandler = (params) => {
  const { pluginName, plugin, fromScene = '' } = params
  const name = pluginName || plugin
  if (name === undefined) {
    const text = `GotoPlugin name is undefined, params=${JSON.stringify(params)}`
    return fail(CrashErrorCode.GotoPluginNameUndefined, text, Severity.Warning)
  }
  // Unlike `openActivity`, this asks for an active activity, so one that exists but isn't active
  // ends in the warning below.
  const activity = activeActivity(name)
  if (activity) activity.show({ fromScene })
  else {
    const text = `GotoPlugin plugin not found or not active, name=${name}, serviceName=ActivityService`
    fail(CrashErrorCode.GotoPluginNotFound, text, Severity.Warning)
  }
}

/** Opens an activity by a link, even if the hall doesn't offer the activity to this player at the moment. */
function openActivity<Name extends string>(
  command: string,
  name: Name,
  open: (activity: ActivityNamed<Name>) => void,
): void {
  // A missing activity is only logged here, not reported as in `fail`.
  const activity = getActivity(name)
  if (activity) open(activity)
  else logger.error(`[UrlCommond] ${command}: ${name} 活动未注册`)
}

/** What a link can do. The keys are the commands that links contain. */
export const UrlCommond: Readonly<Record<string, LinkHandler>> = {
  openShop: ({ shopType = '' }) => AppEmbedModule.instance.openShop(shopType),
  // `||` replaces an empty `showLayer` too; a default value in the parameter would replace only
  // undefined.
  goto_recharge: ({ showLayer }) => AppEmbedModule.instance.openShop(showLayer || 'zb'),
  goto_game: gotoGame,
  goto_room: gotoRoom,
  goto_plugin: gotoPlugin,
  // `openScreen` spreads these options after its own `onlyOne: true`, so the `false` here wins.
  goto_userInfo: ({ infoType = '' }) =>
    openScreen('UserInfoMainComp', (view) => view.showInfoType(infoType), false, { isModal: true, onlyOne: false }),
  goto_aristocrat: ({ fromScene = '' }) =>
    openScreen('AristocratComp', (view) => view.showWithTaceData({ fromScene }), true),
  goto_freewelfare: ({ welfareType }) =>
    openActivity('goto_freewelfare', 'WelfareCenter', (activity) => activity.showWithInfoType(welfareType)),
  goto_register: () => openActivity('goto_register', 'NewUserSupplement', (activity) => activity.show()),
}
