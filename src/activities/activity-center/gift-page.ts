import { mySelf } from '../../framework/managers/my-self'
import { claim } from '../../framework/services/claim'
import type { GrantedItem } from '../../framework/services/give-items'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { tellFailure, toast, withWaiting } from '../../framework/ui/tell'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import { UiInput } from '../../platform/ui/input-field'
import { giftcardExchange } from '../../sdk/http'
import { mGivePkgToRewards } from '../../shell/common/rewards'
import { objectionTo } from './gift-card'

interface Redeemed {
  givepkg_info_vo?: { givepkg_items?: GrantedItem[] }
}

/** The page of the activity centre on which the player redeems gift cards. */
export class ActivityCenterRuleComp107 extends FuiComp {
  private readonly ui = this.parts({ input_id: UiInput, intput_pwd: UiInput, btn_exchange: UiButton })
  private lastTry = Number.NEGATIVE_INFINITY

  protected override registEvents(): void {
    this.ui.btn_exchange.onClick(this.exchange, this)
  }

  private exchange(): void {
    const [code, password] = [this.ui.input_id.text, this.ui.intput_pwd.text]
    const objection = objectionTo(code, password, clock.now() - this.lastTry)
    if (objection) toast(objection)
    else {
      this.lastTry = clock.now()
      redeem(code, password || undefined)
    }
  }
}

/** Redeems a gift card and tells the player the result, even if he has stopped waiting for it. */
async function redeem(code: string, password?: string): Promise<void> {
  const player = mySelf.UID
  // If the answer is lost, the player is only told that the result is uncertain. The app can't look up his reward,
  // because the server doesn't tell afterwards what a gift card was worth.
  const ending = await withWaiting(claim(`gift card ${code}`, (hear) => giftcardExchange({ code, password }, hear)))
  if (mySelf.UID !== player) return
  if (ending.end !== 'granted') return tellFailure(ending, (ending.end === 'refused' && ending.msg) || '兑换失败')
  const answer = ending.data as Redeemed | null
  const rewards = mGivePkgToRewards(answer?.givepkg_info_vo?.givepkg_items)
  if (rewards.length > 0) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '礼品卡' })
  else toast('兑换成功')
}
