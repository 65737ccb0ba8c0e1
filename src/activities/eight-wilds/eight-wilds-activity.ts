import type { BaseActivityData } from '../../framework/services/activity-service'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { EightWildsMainComp } from './eight-wilds-main-comp'
import { EightWildsModule, getCfg, WILDS_SCENE } from './eight-wilds-module'

const CLAIM_DELAY = 3000

export const EightWildsEntry = entryOf('EightWilds', WILDS_SCENE)

/**
 * Offers the player an item for the game's variant "eight hearts". The item gives him one more wild card in a hand. The
 * game learns from `getBaseActivityData` whether the next hand uses such an item.
 */
export class EightWildsActivity extends WindowActivity {
  protected readonly Window = EightWildsMainComp
  protected override readonly Entry = EightWildsEntry

  override preload(uid: number): void {
    super.preload(uid)
    EightWildsModule.welcome(uid)
    this.later(CLAIM_DELAY, EightWildsModule.claimSilently)
  }

  checkWildCardBeforeStart(fromScene: string, roomNode: GameTreeNode | null = null): boolean {
    const isOffered = EightWildsModule.decideEntry(roomNode) === 'showBuy'
    if (isOffered) this.show({ fromScene })
    return !isOffered
  }

  tryDirectEnter(): boolean {
    if (EightWildsModule.heldCards() < 1) return false
    EightWildsModule.setPendingConsume()
    EightWildsModule.jumpToBahongtaoRoom()
    return true
  }

  clearPendingConsume(): void {
    EightWildsModule.clearPendingConsume()
  }

  override getBaseActivityData(): BaseActivityData {
    const customData = { pendingConsume: EightWildsModule.getPendingConsume(), itemId: getCfg('wildCardItemId') }
    return { rewardsTime: 0, customData }
  }
}
