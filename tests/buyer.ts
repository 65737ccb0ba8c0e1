import type { UiButton } from '../src/platform/ui/button'
import type { World } from './world'

/** Windows take a moment to open. */
export async function tap({ screen, run }: World, name: string): Promise<void> {
  await screen.press(name)
  await run(1000)
}

/** The title of a button, in brackets when it is off. */
export function offered({ screen }: World, name: string): string {
  const button = screen.find(name) as UiButton | null
  return button?.enabled ? button.title : `(${button?.title})`
}

/** The items of the mall that the server has sold to the player. */
export const salesTo = ({ server }: World, userId: number): number[] =>
  server.backend.accounts.get(userId)!.goods.sales.map(({ itemId }) => itemId)

export async function takeRewards(world: World): Promise<void> {
  await world.run(2000)
  await tap(world, 'btn_ok')
  await world.run(2000)
}

/** From the balance, up to where the rewards are taken. */
export async function buy(world: World, button: string): Promise<void> {
  await tap(world, button)
  await tap(world, 'btn_agree')
  await takeRewards(world)
}

/** Pays at the till; the app hears of it when the function is called that this answers. */
export async function payFor(world: World, button: string): Promise<() => void> {
  await tap(world, button)
  await tap(world, 'confirm_pay_btn')
  const page = world.screen.page!
  world.server.backend.request({ method: 'POST', url: page.url })
  return () => page.goTo('qzgame://paySuccessed')
}
