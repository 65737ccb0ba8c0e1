import { EVT } from '../../../framework/core/evt'
import type { BankAnswer } from '../../../framework/core/evt-payloads'
import { mySelf } from '../../../framework/managers/my-self'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { LobbyWait } from '../../../framework/ui/lobby-wait'
import { toast } from '../../../framework/ui/tell'
import { gDef } from '../../../net/defs/g-def'
import { UiButton } from '../../../platform/ui/button'
import { UiSlider } from '../../../platform/ui/slider'
import { type Purse, type Split, slideTo, splitOf, stepIn, stepOut } from './bank-split'
import { PROFILE_PACKS } from './packs'

const BALANCE_PATIENCE = 8000

/** The profile's page for the bank, where the player deposits and withdraws coins. */
export class UserInfoBankComp extends FuiComp<{ onClose(): void }> {
  static readonly PACKS = PROFILE_PACKS
  static readonly MAIN_PACK = 'userInfo'
  static readonly MAIN_NAME = 'UserInfoBankCompt'

  private readonly ui = this.parts({
    btn_cut: UiButton,
    btn_add: UiButton,
    slider_money_num: UiSlider,
    btn_reset: UiButton,
    btn_deposit: UiButton,
    btn_take_out: UiButton,
    btn_cancel: UiButton,
    btn_retry: UiButton,
  })
  private readonly wait = new LobbyWait()
  /** The coins in the bank, as the lobby has last reported them. */
  private balance = 0
  private split: Split = splitOf({ hand: 0, bank: 0 })

  protected override registEvents(): void {
    const { ui } = this
    ui.btn_cut.onClick(() => this.show(stepIn(this.split)))
    ui.btn_add.onClick(() => this.show(stepOut(this.split)))
    ui.slider_money_num.on('changed', () => this.show(slideTo(this.held, Math.round(ui.slider_money_num.value))))
    ui.btn_reset.onClick(this.reset, this)
    ui.btn_deposit.onClick(this.transfer, this)
    ui.btn_take_out.onClick(this.transfer, this)
    ui.btn_cancel.onClick(() => this.createData.onClose())
    ui.btn_retry.onClick(this.askBalance, this)
    this.listen(EVT.UpdatePlazaUser, () => this.split.bank === this.balance && this.reset())
    this.listen(EVT.UserAssetBankBalanceResponse, this.onBalance)
    this.listen(EVT.UserAssetBankDepositResponse, (answer) => this.onTransferred('存款', answer))
    this.listen(EVT.UserAssetBankWithdrawResponse, (answer) => this.onTransferred('取款', answer))
  }

  protected override onUiLoad(): void {
    this.askBalance()
  }

  protected override onDispose(): void {
    this.wait.end()
  }

  private get held(): Purse {
    return { hand: mySelf.happybean, bank: this.balance }
  }

  /** Asks the lobby for the balance of the bank. The player can't move coins until it arrives. */
  private askBalance(): void {
    this.setPage('state', 'loading')
    this.cancelAllSchedules()
    this.scheduleOnce(BALANCE_PATIENCE, () => this.setPage('state', 'failed'))
    plazaCtrl.getAssetBankBalance()
  }

  /**
   * Shows the balance of the bank. The lobby also sends the balance after each reconnect, without a request. If the
   * answer to a transfer was lost, this balance shows whether the coins were moved.
   */
  private onBalance({ error, msg, data }: BankAnswer & { data: number }): void {
    this.wait.end()
    this.cancelAllSchedules()
    this.setPage('state', error ? 'failed' : 'shown')
    if (error) {
      toast(msg || '查询玩家保险箱余额失败')
      return
    }
    this.balance = data
    this.reset()
  }

  private reset(): void {
    this.show(splitOf(this.held))
  }

  private show(split: Split): void {
    const amount = split.bank - this.balance
    const change = `${amount > 0 ? '存储' : '取出'}${Math.abs(amount)}金币`
    this.split = split
    this.setPage('action', amount === 0 ? 'none' : amount > 0 ? 'deposit' : 'withdraw')
    this.setText('txt_tips1', amount ? `本次操作将: [color=#FFD476]${change}[/color]` : '')
    this.setText('txt_money_num', split.hand)
    this.setText('txt_deposit_num', split.bank)
    this.setText('txt_total_money_num', split.hand + split.bank)
    this.ui.slider_money_num.value = split.percent
  }

  /** Moves coins as the player has chosen. If he has won or spent coins meanwhile, he must choose again. */
  private transfer(): void {
    const amount = this.split.bank - this.balance
    if (this.wait.isOn) return
    if (mySelf.happybean - amount !== this.split.hand) {
      toast('金币数量有变化，请重新调整')
      this.reset()
      return
    }
    this.wait.begin(() => {
      toast('网络不稳定，请核对保险箱余额')
      this.askBalance()
    })
    if (amount > 0) plazaCtrl.depositAssetBank(gDef.ASSET_TYPE_HAPPYBEAN, amount)
    else plazaCtrl.withdrawAssetBank(gDef.ASSET_TYPE_HAPPYBEAN, -amount)
  }

  private onTransferred(what: string, { error, msg }: BankAnswer): void {
    const isMine = this.wait.isOn
    this.wait.end()
    toast(error ? msg || `玩家保险箱${what}失败` : `玩家保险箱${what}成功`)
    if (error) return
    if (isMine) this.balance = this.split.bank
    this.reset()
    plazaCtrl.getAssetBankBalance()
  }
}
