import { expect, test } from 'vitest'
import { makeRegular } from '../server/content/players'
import type { Node } from '../src/platform/engine/node'
import type { UiList } from '../src/platform/ui/list'
import { openWorld, type World } from './support/world'

/** The lists of entries in the hall. */
const BARS = ['comp_top_info.list', 'listBanner', 'comp_left.list', 'listview']

/** A button that isn't pressed, because only a login leads back from there to the hall. */
const LEAVES = 'switch_account_btn'

const isBare = ({ screen, place }: World) => place === 'hall' && !screen.page && screen.shown.join() === 'HallMainComp'

/** Returns to the bare hall by the back key, or by "btn_ok" where a window has that. */
async function goHome(world: World): Promise<void> {
  const { app, screen } = world
  for (let tries = 0; tries < 10 && !isBare(world); tries++) {
    if (world.place === 'table') app.roomCtrl.exit()
    else if (screen.top?.getChild('btn_ok')?.visible && !screen.page) await screen.press('btn_ok')
    else if (world.place === 'hall') app.stage.emit('key', 'Escape')
    await world.run(1000)
  }
  if (screen.find('btn_return')) await screen.press('btn_return')
  expect(isBare(world), world.describe()).toBe(true)
}

/**
 * Opens the entry once for each button on its window, and presses that button. Returns the class of the window, or
 * 'page'.
 */
async function use(world: World, entry: string): Promise<string> {
  const { UiButton } = await import('../src/platform/ui/button')
  const { isInReach, bringIntoSight } = await import('../src/platform/ui/reach')
  const { activate } = await import('../src/platform/ui/input')
  const { screen } = world
  const buttonsOf = (node: Node): Node[] =>
    node instanceof UiButton ? (node.enabled && isInReach(node) ? [node] : []) : node.children.flatMap(buttonsOf)
  let opened = ''
  // An entry disappears when its offer has been taken.
  for (let next = 0; screen.find(entry); next++) {
    await screen.press(entry)
    await world.run(1000)
    expect(isBare(world), `${entry} leads nowhere: ${world.describe()}`).toBe(false)
    opened ||= screen.page ? 'page' : (screen.shown[1] ?? '')
    const button = screen.page ? undefined : buttonsOf(screen.top!).filter(({ name }) => name !== LEAVES)[next]
    if (button) {
      bringIntoSight(button)
      activate(button)
      await world.run(1000)
    }
    await goHome(world)
    expect(world.errors, `${entry} ${button?.name}`).toEqual([])
    if (!button) break
  }
  return opened
}

test.each([
  ['a newcomer', false],
  ['a player of long standing', true],
])(
  '%s uses every entry of the bars and comes back to the hall',
  async (_, isRegular) => {
    const world = await openWorld()
    await world.login()
    if (isRegular) makeRegular(world.server.backend.accounts.get(world.user.id)!, world.clock.now())
    await world.logout()
    await world.login()
    await world.run(5000)

    const opened: Record<string, string> = {}
    for (const bar of BARS)
      for (const { name } of (world.screen.find(bar) as UiList).items) opened[name] = await use(world, `${bar}.${name}`)
    for (const name of ['btn_shop', 'label_mask_head', 'loader_vip']) opened[name] = await use(world, name)

    expect(opened).toMatchObject({
      Activity: 'ActivityCenterMainComp',
      WelfareCenter: 'WelfareCenterMainComp',
      Task: 'TaskMainComp',
      Message: 'MessageMainComp',
      Knapsack: 'UserInfoMainComp',
      Service: 'page',
      Exchange: 'ExchangeMainComp',
      Setting: 'SettingMainComp',
      btn_shop: 'ShopMainComp',
      MonthCard: 'NewMonthCardMainComp',
    })
    expect(Object.values(opened)).not.toContain('')
  },
  120000,
)
