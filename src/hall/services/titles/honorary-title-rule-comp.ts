import { EVT } from '../../../framework/core/evt'
import { pause, poll } from '../../../framework/core/in-time'
import { logger } from '../../../framework/core/logger'
import { serverNow } from '../../../framework/core/server-time'
import { durationOf, formatMoney } from '../../../framework/core/texts'
import { mySelf } from '../../../framework/managers/my-self'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { packsOf } from '../../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { LobbyWait } from '../../../framework/ui/lobby-wait'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import { gDef } from '../../../net/defs/g-def'
import { clock } from '../../../platform/base/clock'
import { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { UiList } from '../../../platform/ui/list'
import { UiProgress } from '../../../platform/ui/progress'
import { UiText } from '../../../platform/ui/text'
import { UNCERTAIN_TEXT } from '../../../sdk/http/failure-text'
import { Utils } from '../../../shell/common/utils'
import { buyMallItem, mallItem } from '../../common/purchase'
import { HonoraryTitleComp } from './honorary-title-comp'
import { HonoraryTitleMgr, type RelatedItem } from './honorary-title-mgr'

const { GIVE_ITEM_TYPE_ITEM } = gDef.GiveItemType
const SCENE = '称谓'

/** Milliseconds from the purchase of an item until the app first checks whether the lobby has reported the item. */
const DELIVERY = 2000
/** How many times the app repeats this check, once a second, if the lobby hasn't reported the item yet. */
const LATENESS = 90
/**
 * Milliseconds that the app waits for an item to take effect. After this time the player is told that the result is
 * uncertain.
 */
const ANSWER = 15000

const iconOf = ({ imageId }: RelatedItem) => Utils.getRewardIconImg(GIVE_ITEM_TYPE_ITEM, imageId)

/** The window with the player's honorary title, his score, and items that change the score. */
export class HonoraryTitleRuleComp extends FuiWinComp {
  static readonly PACKS = packsOf('hall', 'honorary', 'items')
  static readonly MAIN_PACK = 'honorary'
  static readonly MAIN_NAME = 'HonoraryTitleRuleComp'
  static get COMP_LINKS() {
    return { 'ui://honorary/HonoraryTitleComp': HonoraryTitleComp }
  }

  private readonly ui = this.parts({
    btn_close: UiButton,
    list_item: UiList,
    badge: HonoraryTitleComp,
    process_bar: UiProgress,
    txt_left: UiText,
  })
  private readonly items = HonoraryTitleMgr.instance.getHonoraryRelatedItems()

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    this.listen(EVT.UserGameProfileUpdate, this.showScore)
    this.listen(EVT.UpdateUserItem, this.showScore)
  }

  protected override onUiLoad(): void {
    this.ui.list_item.fill(this.items, fillRow)
    this.showScore()
  }

  private showScore(): void {
    const { badge, process_bar, txt_left } = this.ui
    const title = HonoraryTitleMgr.instance.getHonoraryTitleByScore(mySelf.score)
    badge.showHonoraryTitle(mySelf.score)
    process_bar.visible = !!title
    process_bar.max = title?.score[1] ?? 0
    process_bar.value = mySelf.score

    const left = this.items
      .filter(({ useType }) => useType === 'doubleScore')
      .map(({ id, source = id }) => (mySelf.getItem(source)?.timeExpired ?? 0) - serverNow() / 1000)
      .find((seconds) => seconds > 0)
    txt_left.visible = !!left
    txt_left.text = left ? timeLeft(left) : ''
  }
}

function timeLeft(seconds: number): string {
  const { allHours: hours, minutes } = durationOf(seconds)
  return hours > 0 ? `剩余${hours}时${minutes}分钟` : `剩余${minutes}分`
}

function fillRow(row: UiComponent, item: RelatedItem): void {
  const price = mallItem(item.mallId)?.price
  row.getChild('img_icon')!.icon = iconOf(item)
  row.setText('txt_name', item.name)
  row.setText('txt_desc', item.intro)
  row.setText('btn_recharge', price === undefined ? '' : formatMoney(price))
  row.getChild('btn_recharge')!.setClick(() => (item.useType === 'scoreZero' ? wipe(item) : buy(item)))
}

async function buy(item: RelatedItem): Promise<boolean> {
  const { id, name, mallId } = item
  if (mySelf.happybean < (mallItem(mallId)?.price ?? 0)) {
    toast('您的金币不足，马上补充一些吧！')
    return false
  }
  const scenes = { openScenes: SCENE, buyScenes: SCENE }
  const bought = await buyMallItem({ mallId, syncPkgFlag: true, scenes, texts: { refused: '购买失败' } })
  if (!bought) return false
  logger.info('[App-honorary] 购买成功:', id, bought.item.price)
  const reward = { itemType: GIVE_ITEM_TYPE_ITEM, itemId: id, itemName: name, itemNum: 1, icon: iconOf(item) }
  AppEmbedModule.instance.showReciveRewardsComp([reward], { fromScene: SCENE })
  return true
}

/**
 * The id of the player for whom `wipe` is running; 0 for none. `wipe` doesn't start a second time for this player, so
 * that he doesn't buy or use two items.
 */
let wiping = 0

/**
 * Uses the item that sets a negative score to 0. A player without this item first buys it. The item is used even if he
 * has closed the window meanwhile.
 */
async function wipe(item: RelatedItem): Promise<void> {
  const player = mySelf.UID
  if (wiping === player) return toast('积分清零中，请稍候')
  wiping = player
  const isTold = await hearScore()
  if (mySelf.UID === player) {
    if (!isTold) toast('网络异常，请稍后重试')
    else if (mySelf.score >= 0) toast('积分为负时才能使用清负分道具哦')
    else if (mySelf.getItemNum(item.id) > 0) await erase(item.id)
    else if (await buy(item)) {
      await pause(DELIVERY)
      const isThere = () => mySelf.UID !== player || mySelf.getItemNum(item.id) > 0
      if (!(await poll(isThere, LATENESS, 1000))) toast(UNCERTAIN_TEXT)
      else if (mySelf.UID === player && mySelf.score < 0) await erase(item.id)
    }
  }
  if (wiping === player) wiping = 0
}

/** Asks the lobby for the player's current score, which may have changed at a table. False if no answer comes. */
function hearScore(): Promise<boolean> {
  return new Promise((resolve) => {
    const wait = new LobbyWait()
    const end = (isTold: boolean) => {
      mvc.offAll(wait)
      wait.end()
      resolve(isTold)
    }
    mvc.on(EVT.UserGameProfileUpdate, () => end(true), wait)
    mvc.on(EVT.LoginOut, () => end(false), wait)
    wait.begin(() => end(false))
    plazaCtrl.queryScore()
  })
}

/**
 * Uses the item that sets a negative score to 0. Ends when the lobby has sent the new score, or when the player was
 * told of a failure.
 */
function erase(itemId: number): Promise<void> {
  return new Promise((resolve) => {
    const end = (words = '') => {
      mvc.offAll(end)
      clock.clearTimeout(timer)
      clock.clearTimeout(asking)
      if (words) toast(words)
      resolve()
    }
    const timer = clock.setTimeout(() => end(UNCERTAIN_TEXT), ANSWER)
    let asking = 0
    // Asks again every second, because the lobby may send the old score before it has used the item.
    const ask = () => {
      plazaCtrl.queryScore()
      asking = clock.setTimeout(ask, 1000)
    }
    mvc.on(EVT.LoginOut, () => end(), end)
    mvc.on(EVT.UserGameProfileUpdate, () => mySelf.score >= 0 && end(), end)
    mvc.on(EVT.UseItemFail, (failed) => failed.itemId === itemId && end('道具使用失败，请稍后重试'), end)
    plazaCtrl.useItem(itemId)
    ask()
  })
}
