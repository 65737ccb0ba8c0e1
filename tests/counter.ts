import type { UiComponent } from '../src/platform/ui/component'
import type { UiList } from '../src/platform/ui/list'
import type { World } from './world'

/** The cards of the reward window, as in "12万 金币". */
export const rewardsShown = ({ screen }: World): string[] =>
  ((screen.find('list_normal') as UiList | null)?.items ?? []).map(
    (card: UiComponent) => `${card.getChild('count')?.text} ${card.getChild('name')?.text}`,
  )

/** Goes through with the payment that the app has begun. */
export async function payAtTill(world: World): Promise<void> {
  await world.run(500)
  await world.screen.press('confirm_pay_btn')
  const page = world.screen.page!
  world.server.backend.request({ method: 'POST', url: page.url })
  await world.run(500)
  page.goTo('qzgame://paySuccessed')
  await world.run(2000)
}

/** The server carries out the next request to that path; its answer never arrives. */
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
