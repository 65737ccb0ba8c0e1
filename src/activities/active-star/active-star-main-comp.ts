/*
 * Shows today's quests with the rewards they give now and the coins they bring tomorrow, and
 * claims all finished quests at once. On loading and on each new day it draws the list, then
 * exchanges the marks left from yesterday for coins. Claiming doesn't redraw the list itself; the
 * quest events do. Each redraw compares the quests with the claimable ids kept from the one
 * before, to find those claimed in between.
 */
import { EVT } from '../../framework/core/evt'
import { serverNow } from '../../framework/core/server-time'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { AppEmbedModule, type RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { FlyingCoinAni } from '../../hall/common/flying-coin-ani'
import { buyMallItem, CLAIM_TEXTS, mallService } from '../../hall/common/purchase'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { UiText } from '../../platform/ui/text'
import { MallUtils } from '../../shell/common/mall-utils'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { isExpired } from '../shared/quest-rules'
import { claimQuests, isClaimable, type ListedQuest, showQuestState } from '../shared/quests'
import { fillReward } from '../shared/reward-cell'
import { ActiveStarModule } from './active-star-module'

const SCENE = '活跃之星'

/**
 * Call `tomorrowRewards` on the module, as here, because it uses `this`. The starting 0 lets an
 * empty list give 0, where `reduce` would otherwise throw.
 */
const tomorrowCoins = (quests: ListedQuest[]): number =>
  quests.flatMap((quest) => ActiveStarModule.tomorrowRewards(quest)).reduce((sum, { itemNum }) => sum + itemNum, 0)

const claimedQuests = () => ActiveStarModule.getQuests().filter(({ quest }) => quest.rewarded)

function fillCells(list: UiList, rewards: RewardRecord[], quest: ListedQuest): void {
  list.fill(rewards, (cell, reward) => {
    fillReward(cell, 'icon', 'txt_count', reward)
    showQuestState(cell, quest)
  })
}

export class ActiveStarMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actActiveStar')
  static readonly MAIN_PACK = 'actActiveStar'
  static override readonly MAIN_NAME = 'ActiveStarComp'

  private readonly ui = this.parts({
    list_quest: UiList,
    btn_rule: UiButton,
    btn_recive: UiButton,
    btn_recive_all: UiButton,
    btn_all_done: UiButton,
    txt_tomorrow_reward_count: UiText,
    txt_yesterday_tip: UiText,
  })
  /** The ids of the quests that could be claimed when the list was last filled. */
  private claimable: number[] = []

  protected override onUiLoad(): void {
    const { ui } = this
    ui.btn_rule.onClick(() => AppEmbedModule.instance.showRules(ActiveStarModule.getRuleContent()))
    // This button claims nothing. It only tells the player whether the quests claimed today have
    // earned coins for tomorrow.
    ui.btn_recive.onClick(() =>
      toast(tomorrowCoins(claimedQuests()) > 0 ? '明日登录领取' : '还没有累积明日奖励，快完成挑战吧'),
    )
    ui.btn_recive_all.onClick(() => this.claimAll())
    ui.btn_all_done.onClick(() => toast('明日登录可领取剩余奖励哦~'))
    for (const news of [EVT.QuestCreated, EVT.QuestUpdated] as const) this.listen(news, this.fill)
    // A new day needs more than a refill: the other quest set becomes live, and the marks of the
    // set before can now be exchanged.
    this.listen(NEW_DAY, this.beginDay)
    Trace.logPopupActiveStarDialog(this.fromScene)
    this.beginDay()
  }

  private beginDay(): void {
    this.fill()
    this.exchangeMarks()
  }

  private fill(): void {
    const { list_quest, btn_recive_all, txt_tomorrow_reward_count, txt_yesterday_tip } = this.ui
    const quests = ActiveStarModule.getQuests()
    const claimed = claimedQuests()
    // The rows must be filled before `claimable` is replaced, because `fillRow` needs the old ids.
    // If quest 7 was claimable and is now claimed, its coins fly in this fill; the next fill no
    // longer finds 7 in the list. In the first fill the list is empty, so nothing flies.
    list_quest.fill(quests, (row, each) => this.fillRow(row, each))
    this.claimable = quests.filter(isClaimable).map(({ id }) => id)
    btn_recive_all.enabled = this.claimable.length > 0
    // Without the length check, a day with no quests would count as all claimed, since 0 equals 0.
    this.setPage('recive_all', String(quests.length > 0 && claimed.length === quests.length))
    txt_tomorrow_reward_count.text = `${tomorrowCoins(claimed)}金币`

    // The tip counts marks already exchanged, not those still held: a limit of 10 with 4 purchases
    // left gives 6.
    const { exchanged } = ActiveStarModule.getYesterday()
    txt_yesterday_tip.visible = exchanged > 0
    txt_yesterday_tip.setVar('count', ActiveStarModule.coinsFor(exchanged).itemNum)
  }

  private fillRow(row: UiComponent, listed: ListedQuest): void {
    const { title, eventCount, reqEventCount, rewarded } = listed.quest
    const tomorrow = row.getChild<UiList>('list_tomorrow')!
    // Seconds become whole minutes, rounded down: 119 of 300 seconds shows as 1 of 5.
    const progress = { count: Math.floor(eventCount / 60), total: Math.floor(reqEventCount / 60) }
    row.setText('rich_title', title)
    row.getChild<UiText>('txt_progress')!.setVars(progress)
    showQuestState(row, listed)
    fillCells(row.getChild<UiList>('list_today')!, ActiveStarModule.todayRewards(listed), listed)
    fillCells(tomorrow, ActiveStarModule.tomorrowRewards(listed), listed)
    if (rewarded && this.claimable.includes(listed.id)) this.flyToSum(tomorrow, tomorrowCoins([listed]))
  }

  private flyToSum(from: UiList, coins: number): void {
    // The coins fly from a new object in the middle of the list. If they flew from the list itself, they would be cut
    // off at its edge.
    const source = this.addChild(new UiComponent())
    // The middle goes through global coordinates because the source is a child of the window, not
    // of the list. For a list of 200 by 80, the point starts as (100, 40).
    const middle = from.localToGlobal(from.width / 2, from.height / 2)
    const { x, y } = this.globalToLocal(middle.x, middle.y)
    source.setPosition(x, y)
    FlyingCoinAni.play(coins, source, this.ui.txt_tomorrow_reward_count)
  }

  private async claimAll(): Promise<void> {
    const wanted = ActiveStarModule.getQuests().filter(isClaimable)
    if (wanted.length === 0) return toast('请先完成任务再领奖哦~')
    // Expired quests are each reported to the player and left out of the claim.
    const expired = wanted.filter(({ quest }) => isExpired(quest, serverNow()))
    for (const { id } of expired) toast(`任务${id}已过期`)
    const claimed = await claimQuests(wanted.filter((each) => !expired.includes(each)))
    for (const { id } of claimed) Trace.logReceiveTaskReward(this.fromScene, `${SCENE}-当日任务`, String(id))
    // Only the quests that `claimQuests` returns are shown as rewards. Marks are missing from
    // them, because `todayRewards` filters them out. It can be passed without its module as it
    // doesn't use `this`.
    this.showRewards(MallUtils.mergeRewards(claimed.flatMap(ActiveStarModule.todayRewards)))
  }

  private async exchangeMarks(): Promise<void> {
    // `held` is read once, before the purchase, so that the rewards shown afterwards match the
    // number of marks exchanged. With none left, a repeated call ends here.
    const { mallId, held } = ActiveStarModule.getYesterday()
    if (held === 0) return
    const bought = await buyMallItem({
      mallId,
      exchangeCount: held,
      priceType: MallPriceType.Item,
      scenes: { openScenes: this.fromScene, buyScenes: SCENE },
      texts: CLAIM_TEXTS,
      lateRewards: [ActiveStarModule.coinsFor(held)],
      onChecksPassed: () => Trace.logReceiveTaskReward(this.fromScene, `${SCENE}-次日任务`, ''),
    })
    if (!bought) return
    this.showRewards([ActiveStarModule.coinsFor(held)])
    // Asks the server for the item's counters, because the ones on this device may be from another day.
    await mallService()?.askCounters([mallId])
    // The window may have been closed during the waits. The refill brings the tip about
    // yesterday's coins up to date with the new counters.
    if (this.isAlive) this.fill()
  }

  private showRewards(rewards: RewardRecord[]): void {
    // An empty list opens no reward window and leaves `rewarded` as it was.
    if (rewards.length === 0) return
    this.rewarded = true
    AppEmbedModule.instance.showReciveRewardsComp(rewards, { isFreeRewards: true, fromScene: SCENE })
  }
}
