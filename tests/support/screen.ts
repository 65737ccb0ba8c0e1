import type { Node } from '../../src/platform/engine/node'
import type { UiComponent } from '../../src/platform/ui/component'
import type { UiList } from '../../src/platform/ui/list'
import type { App } from './app'

const isToast = (object: UiComponent) => /Toast/.test(object.constructor.name)

/** What the player sees of the app, and what he does with it. Names of parts are those of the UI packages. */
export class Screen {
  constructor(
    private readonly app: App,
    /** Lets the app answer to a touch. */
    private readonly settle: () => Promise<void>,
  ) {}

  private get all(): UiComponent[] {
    return (this.app.uiRoot()?.children ?? []) as UiComponent[]
  }

  /** The names of what is open, from the bottom up. */
  get shown(): string[] {
    return this.all.filter((each) => !isToast(each)).map((each) => each.constructor.name)
  }

  /** What lies on top. */
  get top(): UiComponent | null {
    return this.all.findLast((each) => !isToast(each)) ?? null
  }

  /** The passing words that are up. */
  get toast(): string {
    const toast = this.all.findLast(isToast)
    return toast?.getChild('title')?.text ?? toast?.getChild('txt')?.text ?? ''
  }

  /** The question of the alert that is up. */
  get message(): string {
    return this.app.AppEmbedModule.instance.getAlertMsg() ?? ''
  }

  /** The web page that is open over everything else. */
  get page() {
    // The node of the sounds is made anew at each logout, and shows nothing.
    const scene = this.app.stage.root.children.findLast(({ name }) => name !== 'AudioNode') as UiComponent
    const view = scene.getChild('Canvas.WebView')
    if (view?.visual?.kind !== 'web') return null
    return {
      url: new URL(view.visual.url, 'http://127.0.0.1:8080').href,
      goTo: (address: string) => view.emit('navigate', address),
      close: () => scene.getChild('Canvas.Close')!.emit('click'),
    }
  }

  /** Something lies over the place where the player is, and wants an answer or patience. */
  get isCovered(): boolean {
    return this.shown.some((name) => /^(Tovi|Protocol|Compliance|Alert|Waiting|ResLoading)/.test(name))
  }

  /** The topmost part of that name which the player can see. */
  find(name: string): Node | null {
    for (const each of this.all.toReversed()) {
      const part = each.getChild(name)
      if (part && isVisible(part)) return part
    }
    // What no screen holds itself may lie deeper, on one of its pages.
    return findInside(this.all.toReversed(), name)
  }

  text = (name: string): string => (this.find(name) as UiComponent | null)?.text ?? ''

  /** Fails when the part isn't there or something lies over it. */
  async press(name: string): Promise<void> {
    const part = this.find(name)
    if (!part) throw new Error(`There is no ${name} on ${this.shown.join(', ') || 'an empty screen'}`)
    this.app.driver.press(part)
    await this.settle()
  }

  /** Takes an item of a list, by its place. */
  async pick(list: string, index = 0): Promise<void> {
    const item = (this.find(list) as UiList | null)?.items[index]
    this.app.driver.press(item ?? null)
    await this.settle()
  }

  async type(name: string, text: string): Promise<void> {
    this.app.driver.type(this.find(name), text)
    await this.settle()
  }
}

function findInside(nodes: readonly Node[], name: string): Node | null {
  for (const node of nodes) {
    if (!node.visible) continue
    const own = node.getChild(name)
    const part = own && isVisible(own) ? own : findInside(node.children.toReversed(), name)
    if (part) return part
  }
  return null
}

function isVisible(node: Node): boolean {
  for (let each: Node | null = node; each; each = each.parent) if (!each.visible) return false
  return true
}
