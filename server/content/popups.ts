/** A window that opens by itself: its name, its priority, and how many times a day it may open. */
type Popup = [code: string, priority: number, daily: number]

/**
 * For each moment in the app (`scene`), such as the return to the hall: the windows that may open by themselves, and
 * how many of them may open at that moment (`most`).
 */
const scenes: { scene: string; most: number; popups: Popup[] }[] = [
  {
    scene: 'signInPlaza',
    most: 3,
    popups: [
      // The window of the week card may pop up often, because no button in the hall opens this window. The window pops
      // up only while the day's coins can still be claimed.
      ['NewFirstRechargeWeekCard', 95, 20],
      ['currencyUpdate', 90, 1],
      ['NewVersionPerks', 80, 1],
      ['ComerWelfare', 70, 1],
      ['LuckSign', 60, 1],
      ['NewFirstRecharge', 50, 1],
      ['WelfareCenter', 40, 1],
    ],
  },
  {
    scene: 'backPlaza',
    most: 1,
    popups: [
      ['NewFirstRechargeWeekCard', 95, 20],
      ['relief', 90, 10],
      ['ActiveStar', 60, 3],
      ['HourlyBenefits', 55, 2],
      ['PiggyBank', 50, 1],
      ['DailySurprise', 40, 1],
      ['AdSilverEgg', 35, 1],
      ['EightWildsGuide', 30, 1],
      ['ComerWelfare', 20, 1],
      ['InfinitePlay', 20, 1],
      ['AdWelfare', 10, 1],
    ],
  },
  {
    scene: 'supplement',
    most: 1,
    popups: [
      ['NewUserSupplement', 90, 3],
      ['relief', 80, 10],
      ['SuperSaverHpBean', 60, 3],
      ['AdmissionGift', 50, 20],
    ],
  },
  { scene: 'playWin', most: 1, popups: [['PiggyBank', 50, 1]] },
  {
    // When a player has lost a hand, only these two windows may pop up, because a popup covers the result. The first
    // shows the coins that the loser has got from an item that tops up coins. The second offers him a rebate.
    scene: 'playLose',
    most: 1,
    popups: [
      ['InfinitePlay', 90, 20],
      ['GreatRebate', 60, 1],
    ],
  },
]

const schemeOf = (most: number, popups: Popup[]) => ({
  type: 'root',
  execution: { sort_order: 'desc' },
  children: [
    {
      type: 'condition',
      id: 1,
      matcher: { type: 'always_true', conditions: [] },
      settings: { is_default: true, max_popup_count: most, interrupt_on_reward: true },
      children: popups.map(([popup_code, priority, daily_limit]) => ({
        type: 'popup',
        popup_code,
        priority,
        popup_params: { daily_limit },
      })),
    },
  ],
})

/** The content file "popup_tree.json". Each `scheme` in it is a text of JSON, because the app expects it so. */
export const popupFile = () =>
  scenes.map(({ scene, most, popups }, i) => ({
    id: i + 1,
    scene_code: scene,
    priority: 1,
    scheme_version: 1,
    scheme: JSON.stringify(schemeOf(most, popups)),
  }))
