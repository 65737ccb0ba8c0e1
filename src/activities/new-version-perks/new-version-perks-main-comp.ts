/*
 * Fills the window with a numbered list of update notes and one card for each sign-in day, and
 * lets the player claim the reward that is due. The notes, the time range and the shared sign-in
 * record come from NewVersionPerksModule. The cards are redrawn from that record before and after
 * each load and after each attempt to sign, so nothing about the days is stored here.
 */
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { tellFailure, withWaiting } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { Trace } from '../../shell/report/trace'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import type { CumulativeSignin } from '../shared/cumulative-signin'
import { NEW_DAY } from '../shared/days'
import { claimState } from '../shared/quests'
import { cellIcon } from '../shared/reward-cell'
import { NewVersionPerksModule } from './new-version-perks-module'
import { daysUntil, MAX_DAY, type UpdateLine } from './perks-rules'

const BUTTON_TITLES = ['领取', '明日可领', '后日可领']

function fillLine(row: UiComponent, { desc, jump = '' }: UpdateLine, index: number): void {
  const button = row.getChild('button_jump')!
  // The orange in which operators write is hard to read on the dark background, so it becomes a light yellow.
  row.title = `${index + 1}、${desc.replace(/\[color=#FB6706](.*?)\[\/color]/gi, '[color=#FFD476][b]$1[/b][/color]')}`
  button.visible = !!jump
  // A link without a query gets "?" and one with a query gets "&", so "page?id=1" becomes
  // "page?id=1&fromScene=更新福利". A link that already names its scene stays as it is.
  const scene = jump.includes('fromScene') ? '' : `${jump.includes('?') ? '&' : '?'}fromScene=更新福利`
  button.setClick(() => UrlJumper.jump(jump + scene))
}

export class NewVersionPerksMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actNewVersionPerks')
  static readonly MAIN_PACK = 'actNewVersionPerks'

  private readonly ui = this.parts({ btn_rule: UiButton, listview: UiList })
  private isSigning = false

  protected override onUiLoad(): void {
    const { btn_rule, listview } = this.ui
    const lines = NewVersionPerksModule.getUpdateContent()
    listview.fill(lines, fillLine)
    this.setText('text_time', NewVersionPerksModule.getTimeRange())
    btn_rule.onClick(() => AppEmbedModule.instance.showRules(NewVersionPerksModule.getRuleContent()))
    this.setPage('c_days', NewVersionPerksModule.signin ? 'some' : 'none')
    // A new day can make the next card claimable while the window is open, so the record is loaded
    // again.
    this.listen(NEW_DAY, this.load)
    this.load()
    Trace.logPopupUpdateVersionDialog(this.fromScene)
  }

  private async load(): Promise<void> {
    // Draws what is already known at once, so the cards aren't blank while the request runs.
    this.fillDays()
    await NewVersionPerksModule.signin?.load()
    this.fillDays()
  }

  private fillDays(): void {
    const { signin } = NewVersionPerksModule
    // The window may have closed while a request was under way, and perks without a sign-in have
    // no cards to fill.
    if (!this.isAlive || !signin) return
    for (let day = 1; day <= MAX_DAY; day++) {
      const card = this.getChild<UiComponent>(`comp_reward_${day}`)!
      const button = card.getChild<UiButton>('button_get')!
      const rewards = signin.rewardOf(day)?.rewards ?? []
      // With one day signed, today included, days 1 to 3 give -1, 1 and 2: claimed, tomorrow, the
      // day after.
      const wait = daysUntil(day, signin.total, signin.isSignedToday)
      card.setPage('c_state', claimState(wait === 0, wait < 0))
      card.setPage('ctrl_reward_num', rewards.length > 1 ? '2' : '1')
      for (const [index, { icon, itemNum }] of rewards.slice(0, 2).entries()) {
        const cell = card.getChild<UiComponent>(`reward_${index + 1}`)!
        cell.getChild(`loader_reward_${index + 1}`)!.icon = cellIcon(icon)
        cell.setText(`txt_reward_${index + 1}`, `x${itemNum}`)
        cell.setPage('c_received', Number(wait < 0))
      }
      // A claimed day has index -1, which finds no title and leaves the button blank.
      button.title = BUTTON_TITLES[Math.min(wait, 2)] ?? ''
      button.enabled = wait === 0
      button.setClick(() => this.sign(signin))
    }
  }

  private async sign(signin: CumulativeSignin): Promise<void> {
    // Ignores further taps until the server has answered the first.
    if (this.isSigning) return
    this.isSigning = true
    const ending = await withWaiting(signin.sign())
    this.isSigning = false
    // Comes before the early returns, so the cards are redrawn after a failure too.
    this.fillDays()
    if (!signin.isCurrent) return
    if (ending.end !== 'granted') return tellFailure(ending, '签到失败，请稍后重试')
    // Once signing has succeeded, the total is the number of the day just claimed, so it is read
    // after the wait.
    const rewards = signin.rewardOf(signin.total)?.rewards ?? []
    Trace.logReceiveSigninReward(this.fromScene, '普通签到', signin.total, String(signin.classId))
    if (rewards.length > 0)
      AppEmbedModule.instance.showReciveRewardsComp(rewards, { isFreeRewards: true, fromScene: '新版福利签到奖励' })
  }
}
