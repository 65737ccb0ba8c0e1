import type { UiButton } from '../../src/platform/ui/button'
import type { UiComponent } from '../../src/platform/ui/component'
import type { UiList } from '../../src/platform/ui/list'
import { tap } from './steps'
import type { World } from './world'

/** The title of a button, in brackets when it is off. */
export function offered({ screen }: World, name: string): string {
  const button = screen.find(name) as UiButton | null
  return button?.enabled ? button.title : `(${button?.title})`
}

/** The items of the mall that the server has sold to the player. */
export const salesTo = ({ server }: World, userId: number): number[] =>
  server.backend.accounts.get(userId)!.goods.sales.map(({ itemId }) => itemId)

/** Takes an item out of the app's content, as if the operator didn't list it there. The mall still sells it. */
export function unlist({ app }: World, mallId: number): void {
  const content = app.ServiceCenter.instance.getService('AppContentService')!
  const listed = content.getMallPrototypeByItemId.bind(content)
  content.getMallPrototypeByItemId = (id) => (id === mallId ? null : listed(id))
}

export async function takeRewards(world: World): Promise<void> {
  await world.run(2000)
  await tap(world, 'btn_ok')
  await world.run(2000)
}

/** Buys with the coins or premium coin that the player has, and takes the rewards. */
export async function buy(world: World, button: string): Promise<void> {
  await tap(world, button)
  await tap(world, 'btn_agree')
  await takeRewards(world)
}

/** Pays at the till. The app hears of the payment only when the returned function is called. */
export async function payFor(world: World, button: string): Promise<() => void> {
  await tap(world, button)
  await tap(world, 'confirm_pay_btn')
  const page = world.screen.page!
  world.server.backend.request({ method: 'POST', url: page.url })
  return () => page.goTo('qzgame://paySuccessed')
}

/** What the reward window shows, one text for each reward, such as "12万 金币". */
export const rewardsShown = ({ screen }: World): string[] =>
  ((screen.find('list_normal') as UiList | null)?.items ?? []).map(
    (card: UiComponent) => `${card.getChild('count')?.text} ${card.getChild('name')?.text}`,
  )

/** Pays at the till for the order that the app has begun, and tells the app. */
export async function payAtTill(world: World): Promise<void> {
  await world.run(500)
  await world.screen.press('confirm_pay_btn')
  const page = world.screen.page!
  world.server.backend.request({ method: 'POST', url: page.url })
  await world.run(500)
  page.goTo('qzgame://paySuccessed')
  await world.run(2000)
}

/** Loses the answer to the next request whose address fits `path`. The server has carried out that request. */
export function loseAnswer(world: World, path: RegExp): void {
  let isSent = false
  world.trouble = ({ url, toServer }) => {
    if (!path.test(url)) return undefined
    if (toServer) isSent = true
    if (toServer || !isSent) return undefined
    world.trouble = null
    return 'drop'
  }
}
