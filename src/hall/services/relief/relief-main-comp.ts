import { getService } from '../../../framework/core/service-center'
import { configMgr } from '../../../framework/managers/config-mgr'
import { mySelf } from '../../../framework/managers/my-self'
import { tellFailure, toast } from '../../../framework/ui/tell'
import { beginWait } from '../../../framework/ui/waits'
import type { Reply } from '../../../sdk/http'
import { AppConfigMgr } from '../../../shell/common/app-config-mgr'
import { coinsReward } from '../../../shell/common/rewards'
import { Trace } from '../../../shell/report/trace'
import { initRelief, reliefTerms } from '../../../shell/start/player-setup'
import { GameTreeHelper } from '../../rooms/game-tree-helper'
import { RELIEF_SCENE, ReliefBaseComp } from './relief-base-comp'
import { reliefsLeft } from './standing'

/**
 * The codes with which the server refuses free coins because the player still has coins, or eggs (金蛋, another
 * currency), in a bank. `page` is the page of his profile where he can withdraw them.
 */
const IN_THE_BANK: Record<number, { currency: string; page: 'assetBank' | 'bank' }> = {
  1419032: { currency: '金币', page: 'assetBank' },
  1419029: { currency: '金蛋', page: 'bank' },
}

const reliefService = () => getService('ReliefService')
const reliefInfo = () => reliefService()?.getReliefInfo()

/** The relief window in the normal build of this app. `ReliefService` grants the free coins. */
export class ReliefMainComp extends ReliefBaseComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/relief' }]
  static readonly MAIN_PACK = 'relief'
  static readonly MAIN_NAME = 'Main'

  private isClaiming = false

  protected checkReliefAvailable(): boolean {
    const line = GameTreeHelper.getReliefBrokenLine()
    if (!reliefInfo() || mySelf.happybean < line) return true
    toast(`不满足领取救济金条件:金币小于${line}`)
    return false
  }

  protected initData(): void {
    this._reliefCgf = configMgr.getConfig('appRelief.reliefGrade') ?? {}
    this._reliefDownGradeCgf = configMgr.getConfig('appRelief.reliefDownGrade') ?? {}
    this._mallPrototypeAry = AppConfigMgr.instance.getShopMallItems('hpbean2')
  }

  protected getReliefRewardCount(): number {
    return reliefInfo()?.reliefCount ?? 0
  }

  protected getTipText(): string {
    return `今日剩余${reliefsLeft()}次`
  }

  protected async onBtnReliefBuyClick(): Promise<void> {
    if (this.isClaiming || !this.checkReliefAvailable()) return
    const service = reliefService()
    const terms = reliefTerms()
    if (!service?.getReliefInfo() || !terms || !(terms[0] > 0 && terms[1] > 0)) {
      toast('救济金配置未就绪，请稍后再试')
      initRelief()
      return
    }
    const player = mySelf.UID
    this.isClaiming = true
    const endWait = beginWait()
    this.logClick('领取')
    const refusal = await service.getReliefRewards(...terms).then(
      () => null,
      (reply?: Partial<Reply>) => reply ?? {},
    )
    this.isClaiming = false
    endWait()
    if (mySelf.UID !== player) return
    if (refusal) this.refused(refusal)
    else this.granted()
  }

  private granted(): void {
    const coins = coinsReward(this.getReliefRewardCount())
    Trace.logReceiveReliefFund('直接领取', this._fromScene, this._roomId, this.getRoomName())
    this.showRewards([coins], { isFreeRewards: true, fromScene: RELIEF_SCENE })
  }

  private refused(reply: Partial<Reply>): void {
    const bank = IN_THE_BANK[reply.code ?? 0]
    if (bank) {
      this.offerBank(`保险箱有可使用${bank.currency}，不满足救济金领取条件。是否前往查看保险箱？`, bank.page)
      return
    }
    tellFailure(reply, reply.msg || '领取救济金失败')
    // The refusal shows that the app's relief data is out of date, so it is loaded again.
    initRelief()
    this.onClose()
  }
}
