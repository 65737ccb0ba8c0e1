/*
 * Builds the hall's big buttons from a layout and carries out what a tap on them asks for.
 * `initEntries` loads a layout only when its number changes, and each loading refills `buttons`,
 * on which the lookups rely. A tap goes to `dispatch`, which reads the button's configuration and
 * starts its action; opening a room list is left to the subclass. The badge subscription is
 * renewed by each `initEntries` and ends when the component is disposed.
 */
import { logger } from '../../../framework/core/logger'
import { configMgr } from '../../../framework/managers/config-mgr'
import { activeActivity, getActivity } from '../../../framework/services/activity-service'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import { UiComponent } from '../../../platform/ui/component'
import { createObject } from '../../../platform/ui/factory'
import type { UiSkeleton } from '../../../platform/ui/skeleton'
import { RedTipType } from '../../../shell/common/red-tip'
import { UIEvents } from '../../../shell/common/ui-events'
import { Trace } from '../../../shell/report/trace'
import { MainEntryComponet } from '../../../shell/start/main-entry-component'
import { MAIN_GAME_ID } from '../../rooms/node-props'
import { showGame } from './game-button'
import { GameDef } from './game-def'
import { ENTRY_BTN_ID, EntryActionType, type EntryConfig, entryListId, GameEntryConfig } from './game-entry-config'
import { GamePortfolioHelper } from './game-portfolio-helper'

const fromScene = '大厅首页'

/**
 * Base of the component with the hall's big buttons. The app's switches decide which buttons there are, and
 * `GameEntryConfig` says what each of them does.
 */
export abstract class GameEntryCompBase extends FuiComp {
  protected readonly layoutPack: string = 'hallBase'
  private layout: UiComponent | null = null
  /**
   * 0 until a layout is loaded. `entryListId` gives 6 to 13, so the first `initEntries` finds a
   * difference and loads one.
   */
  private listId = 0
  private stopFollowing?: () => void
  /** The buttons, in the order of the layout. The key is the number in the button's name: 1 for "btn_game_1". */
  private readonly buttons = new Map<number, UiComponent>()

  protected abstract enterRoomList(config: EntryConfig): void

  protected resolveEntryListId(): number {
    // For example, with none of the three switches on, the number is 6 + 2 + 1 = 9 and the layout
    // is "EntryList9Comp".
    return entryListId(configMgr.appSwitch)
  }

  /** Shows the layout that the app's switches ask for, unless it is already shown. */
  initEntries(): void {
    const id = this.resolveEntryListId()
    if (id !== this.listId) this.loadEntryList(id)
    // Runs even if the layout stays, because the activity may have started or ended since the last
    // call.
    this.followJoyCenter()
  }

  private loadEntryList(id: number): void {
    this.layout?.dispose()
    // Without this, lookups could still return buttons of the layout that has just been disposed.
    this.buttons.clear()
    this.layout = this.addChild(createObject(this.layoutPack, `EntryList${id}Comp`))
    this.listId = id
    this.layout.setSize(this.width, this.height)
    this.layout.addRelation(this, 'width', 'height')
    for (const child of this.layout.children) {
      // "btn_game_11" gives 11. Children with other names are decoration to this class and get no
      // click handler.
      const number = /^btn_game_(\d+)$/.exec(child.name)?.[1]
      if (number && child instanceof UiComponent) this.bindButton(Number(number), child)
    }
  }

  /**
   * Shows the button of the activity "JoyCenter" only while the activity is active, and shows its badge on the button.
   */
  private followJoyCenter(): void {
    // Ends the old subscription first, since its callback holds a button that may belong to an
    // earlier layout.
    this.stopFollowing?.()
    const button = this.findButtonByBtnId(ENTRY_BTN_ID.JOY)
    const activity = getActivity('JoyCenter')
    if (!button) return
    button.visible = activity?.isActive() ?? false
    const tip = button.visible ? activity?.getRedTip() : null
    // The main hall report is sent from this callback, with the buttons present at that time.
    // Later badge changes call it again, but `reportMainHall` lets only the first call through.
    this.stopFollowing = tip?.subscribe(({ type }) => {
      button.setPage('tags', type === RedTipType.None ? '0' : '3')
      reportMainHall([...this.buttons.keys()])
    })
  }

  protected override onDispose(): void {
    this.stopFollowing?.()
  }

  isEntryListReady(): boolean {
    return this.layout !== null
  }

  getCurrentEntryList(): UiComponent | null {
    return this.layout
  }

  findButtonByBtnId(id: number): UiComponent | null {
    return this.buttons.get(id) ?? null
  }

  findButtonByGameId(gameId: number): UiComponent | null {
    // Several buttons can have the same game, such as the three variants of the main game. The
    // first one in the layout's order is returned.
    return [...this.buttons].find(([id]) => GameEntryConfig.getEntryConfig(id)?.gameId === gameId)?.[1] ?? null
  }

  private bindButton(id: number, button: UiComponent): void {
    this.buttons.set(id, button)
    button.onClick(() => this.dispatch(id))
    // A button without a configuration is still bound: it shows no animation, and a tap on it only
    // logs a warning.
    const { spineRes, spineAni = '', gameId = 0 } = GameEntryConfig.getEntryConfig(id) ?? {}
    const animation = button.getChild<UiSkeleton>('loader_spine')
    if (animation && spineRes) {
      animation.url = `ui://hallBase/${spineRes}`
      animation.play(spineAni, true)
    }
    // The recommended game depends on the player and has no animation in its configuration, so its
    // picture and title are set here.
    if (id === ENTRY_BTN_ID.RECOMMEND) showGame(button, gameId)
  }

  private dispatch(id: number): void {
    const config = GameEntryConfig.getEntryConfig(id)
    if (!config) {
      logger.warn(`[GameEntryCompBase] 未找到业务编号 ${id} 的配置`)
      return
    }
    const { actionType, traceName = `按钮${id}`, gameId = MAIN_GAME_ID, activityName = '' } = config
    Trace.logClickHallButton('大厅', traceName)
    // The `Record` type makes the compiler demand a handler for each action type. The handlers are
    // functions, so only the chosen one runs.
    const actions: Record<EntryActionType, () => void> = {
      [EntryActionType.ROOM_LIST]: () => this.enterRoomList(config),
      [EntryActionType.MORE_GAMES]: () => mvc.send(UIEvents.SHOW_MORE_GAME),
      [EntryActionType.GAME_BOX]: () => mvc.send(UIEvents.SHOW_GAME_BOX, { gameId, fromScene }),
      [EntryActionType.TEAM]: () => mvc.send(UIEvents.SHOW_TEAM),
      [EntryActionType.ACTIVITY]: () => openActivity(activityName),
      [EntryActionType.CONTEST]: () => {
        logger.warn('[GameEntryCompBase] 未知的入口动作类型: ', actionType, id)
        toast('比赛暂未开放，敬请期待')
      },
    }
    actions[actionType]()
  }
}

/**
 * Kept outside the class, so that a newly created hall component doesn't report again.
 */
let isReported = false

/** Reports the hall's big buttons to the analytics, once in a run of the app. */
function reportMainHall(buttonIds: number[]): void {
  if (isReported) return
  isReported = true
  // The recommended game's button is left out of the ids, and the game's name is sent separately.
  // The last value is the time since the app's start in seconds with one decimal: 12345 ms becomes
  // 123 tenths, then 12.3.
  Trace.logEnterMainHall(
    buttonIds.filter((id) => id !== ENTRY_BTN_ID.RECOMMEND).join(','),
    GameDef.getGameName(GamePortfolioHelper.getRecommendGameId()) ?? '',
    Math.round((clock.now() - MainEntryComponet.appStartTs) / 100) / 10,
  )
}

function openActivity(name: string): void {
  const activity = activeActivity(name)
  if (activity) activity.show({ fromScene })
  else logger.warn('[GameEntryCompBase] 活动未找到或未激活: ', name)
}
