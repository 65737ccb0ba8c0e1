import tovi from '../../../../assets/tovi/fui/tovi'
import type { UiComponent } from '../../../platform/ui/component'
import { accountWorld, toviAssets } from '../test-world'

/**
 * Lets a test use the real login screens as a player would. Buttons and fields are named by their paths in the UI
 * package.
 */
export async function player(options: Parameters<typeof accountWorld>[0] = {}) {
  toviAssets['tovi/fui/tovi.ts'] = tovi
  const world = await accountWorld(options)
  const { sdk, clock, root, stage } = world
  const { config } = sdk.core
  const driver = await import('../../../platform/ui/driver')
  await import('../../index')
  /** The channels whose SDK was asked for a login. */
  const thirdLogins: string[] = []
  Object.assign(sdk, { core: { config, doThirdLogin: (channel: string) => void thirdLogins.push(channel) } })

  const all = () => (root()?.children ?? []) as UiComponent[]
  const isToast = (object: UiComponent) => object.constructor.name === 'ToviToastComp'
  const top = () => all().findLast((object) => !isToast(object))!
  const find = (name: string) => {
    const found = top().getChild(name)
    if (!found) throw new Error(`${top().constructor.name} has no ${name}`)
    return found
  }
  return {
    ...world,
    thirdLogins,
    find,
    top,
    /** The class names of the objects on the screen, without toasts. An object covers those before it in the list. */
    sees: () =>
      all()
        .filter((object) => !isToast(object))
        .map((object) => object.constructor.name),
    /** The text of the toast that is shown. */
    hears: () => all().find(isToast)?.getChild('txt')?.text,
    async press(name: string) {
      driver.press(find(name))
      await clock.run(100)
    },
    async type(name: string, text: string) {
      driver.type(find(name), text)
      await clock.run(100)
    },
    /** Presses a button of the open agreement. This closes the agreement. */
    async answerBox(button: string) {
      const box = stage.root.children.at(-1) as UiComponent
      box.getChild(`Canvas.ScaleContainer.${button}`)!.emit('click')
      await clock.run(100)
    },
  }
}

export type Player = Awaited<ReturnType<typeof player>>
