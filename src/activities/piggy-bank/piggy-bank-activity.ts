import { define } from '../../framework/core/define'
import type { ActivityShowData } from '../../framework/services/activity-service'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { PiggyBankMainComp } from './piggy-bank-main-comp'
import { PiggyBankModule } from './piggy-bank-module'

const QUALIFICATION_DELAY = 4000

const bank = PiggyBankModule.instance

export const PiggyBankEntry = entryOf('PiggyBank', '对局砸金猪', 'ui://activities/piggybank_btn')

/** Piggy banks that the server fills with coins after every hand. The player pays to break one and get its coins. */
export class PiggyBankActivity extends WindowActivity {
  protected readonly Window = PiggyBankMainComp
  protected override readonly Entry = PiggyBankEntry
  protected override readonly hasPage = true
  protected override readonly redTip = bank.redTip

  override preload(uid: number): void {
    super.preload(uid)
    bank.welcome(uid)
    this.later(QUALIFICATION_DELAY, () => bank.checkAndPurchaseQualification())
  }

  protected override refreshRedTip(): void {
    bank.requestAllTierInfo()
  }

  /** Opens the window without `roomId`, because the window's reports to the analytics don't name a room. */
  override show({ fromScene }: ActivityShowData = {}): void {
    super.show({ fromScene })
  }

  override checkPopUp(_scene: PopupScene, { gameId = define.GameId }: PopupParams = {}): boolean {
    return gameId === define.GameId && bank.isPopActive()
  }
}
