/*
 * Opens gift and pass windows, some of them after a purchase, a loss or a change of channel. Most
 * scenes only look up an activity and show it. The others first prepare the user or the activity,
 * because the window is to open on that state.
 */
import { giveItem, ITEM } from '../../server/content/items'
import { getActivity } from '../../src/framework/services/activity-service'
import { Utils } from '../../src/shell/common/utils'
import type { World } from '../support/world'
import { beforeLogin, type Scenes } from './scene'

/**
 * Returns a function, so the activity is looked up when the scene runs and not when the module
 * loads.
 */
const show = (name: string) => () => getActivity(name)?.show()

async function buy({ user, screen, run }: World, button: string): Promise<void> {
  // The gold comes first and gets a second to reach the app before the button is pressed.
  user.change({ gold: 1000 })
  await run(1000)
  await screen.press(button)
  await screen.press('btn_agree')
  await run(2000)
  // Takes away whatever lies on top two seconds after the purchase, so that the window below can
  // be seen.
  screen.top?.dispose()
}

/** Opens a window as it looks in a channel that names prices in premium coin. */
const inCoinPrices = (name: string) => () => {
  // Replaces the function on the shared object, so it must happen before the window opens and
  // stays in force afterwards.
  Object.assign(Utils, { getChannel: () => 'honor' })
  show(name)()
}

export default {
  surpriseInCoins: inCoinPrices('DailySurprise'),
  passesInCoins: inCoinPrices('InfinitePlay'),
  firstRechargeInCoins: inCoinPrices('NewFirstRecharge'),
  monthCardsInCoins: inCoinPrices('MonthCard'),
  memberCardsInCoins: inCoinPrices('LimitTimeAristocrat'),
  bankInCoins: inCoinPrices('PiggyBank'),
  surprise: show('DailySurprise'),
  async surpriseBought(world) {
    show('DailySurprise')()
    await buy(world, 'btn_buy_2')
  },
  admission: show('AdmissionGift'),
  admissionOfTwo: () => getActivity('AdmissionGift')?.triggerPopup('supplement', { minScore: 100000000 }),
  rebate() {
    // The figures go in before the window is shown. `rebateWithoutLoss` opens the same window
    // without this step.
    getActivity('GreatRebate')?.initGameModule(528000, 13, 2180013, 218)
    show('GreatRebate')()
  },
  rebateWithoutLoss: show('GreatRebate'),
  saver: show('SuperSaverHpBean'),
  async passes(world) {
    // The item's time is in whole seconds, so 1500 ms on the clock becomes 1.
    giveItem(world.user, ITEM.dayPass, 1, Math.floor(world.clock.now() / 1000))
    await world.run(3000)
    show('InfinitePlay')()
  },
  async topUp(world) {
    getActivity('InfinitePlay')?.setServerReplenishInfo({ replenishCount: 160000 })
    getActivity('InfinitePlay')?.triggerPopup('playLose')
    await world.run(600)
  },
  async supplement(world) {
    getActivity('NewUserSupplement')?.triggerPopup('supplement')
    await world.run(600)
  },
  welcome: beforeLogin((world) => {
    // Must precede the login, so this scene has to begin before it.
    world.welcomeNewcomers()
    return world.login()
  }),
} satisfies Scenes
