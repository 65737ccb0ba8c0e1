/*
 * Sets up the windows of `EightWilds`, `PiggyBank` and `CurrencyUpdate`, each stopped at a chosen
 * moment. The `CurrencyUpdate` scenes differ only in how long they run: 700, 2000 or 4000 ms.
 */
import { configMgr } from '../../src/framework/managers/config-mgr'
import { getActivity } from '../../src/framework/services/activity-service'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const show = (name: string) => () => getActivity(name)?.show()

/**
 * Puts the savings into the player's account before the window opens. `saved` needs three amounts,
 * matched by position: [48000, 96000, 240000] puts 48000 into 65008 and 240000 into 35011.
 */
async function openBank({ server, user, run }: World, saved: number[], ms: number): Promise<void> {
  const { savings } = server.backend.accounts.get(user.id)!.goods
  for (const [index, box] of [65008, 65009, 35011].entries()) savings.set(box, saved[index]!)
  show('PiggyBank')()
  await run(ms)
}

export default {
  window: show('EightWilds'),
  withoutAds() {
    // Switched off before the window opens, so that it is built without ads.
    configMgr.appSwitch.ad = false
    show('EightWilds')()
  },
  async buy({ screen, run }) {
    show('EightWilds')()
    await run(500)
    await screen.press('comp_item_1.btn_todo')
  },
  guide: show('EightWildsGuide'),
  emptyBank: (world) => openBank(world, [48000, 96000, 240000], 1000),
  async bank(world) {
    await openBank(world, [2400000, 3960000, 4000000], 750)
    return 'now'
  },
  async egg({ run }) {
    show('CurrencyUpdate')()
    await run(700)
    return 'now'
  },
  async hatched({ run }) {
    show('CurrencyUpdate')()
    await run(2000)
  },
  async notice({ run }) {
    show('CurrencyUpdate')()
    await run(4000)
  },
} satisfies Scenes
