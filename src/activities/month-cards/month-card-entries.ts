import type { EntryClickData } from '../../hall/common/base-entry'
import type { UiLoader } from '../../platform/ui/loader'
import { chain } from '../../platform/ui/tween'
import { entryOf } from '../shared/entry'
import { oldCards } from './cards'
import { isHeld, NEW_CARDS, OLD_CARDS } from './month-card-module'

const CARD_ICON = 'ui://activities/oldmonthcard_btn'
const VIP_ICON = 'ui://activities/aristocrat_btn'

/**
 * Makes a button for the hall that opens the window of the new month cards. If the player still has an old month card,
 * the button opens the window of the old cards.
 */
const cardsEntry = (title: string, icon: string) =>
  class extends entryOf(NEW_CARDS, title, icon) {
    override onClick(data: EntryClickData): void {
      const old = oldCards().some(isHeld) && this.getActivity(OLD_CARDS)
      if (old) old.show(data)
      else super.onClick(data)
    }
  }

export const NewMonthCardEntry = cardsEntry('超值月卡', 'ui://activities/newmonthcard_btn')

export class OldMonthCardEntry extends cardsEntry('银蛋卡', CARD_ICON) {
  override loadEntry(loader: UiLoader): void {
    const isHolder = oldCards().some(isHeld)
    loader.url = isHolder ? VIP_ICON : CARD_ICON
    if (isHolder) takeTurns(loader)
  }
}

function takeTurns(loader: UiLoader): void {
  const { y } = loader
  chain(loader)
    .wait(2)
    .to(0.3, { y: y - 20, alpha: 0 })
    .call(() => {
      loader.url = loader.url === VIP_ICON ? CARD_ICON : VIP_ICON
      loader.y = y
    })
    .to(0.5, { alpha: 1 })
    .call(() => takeTurns(loader))
}
