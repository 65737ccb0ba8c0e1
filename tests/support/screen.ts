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

  /** The class names of all open screens, from the bottom up. Toasts don't count. */
  get shown(): string[] {
    return this.all.filter((each) => !isToast(each)).map((each) => each.constructor.name)
  }

  /** The topmost screen. Toasts don't count. */
  get top(): UiComponent | null {
    return this.all.findLast((each) => !isToast(each)) ?? null
  }

  /** The text of the toast that is shown, or "". */
  get toast(): string {
    const toast = this.all.findLast(isToast)
    return toast?.getChild('title')?.text ?? toast?.getChild('txt')?.text ?? ''
  }

  /** The text of the alert that is shown, or "". */
  get message(): string {
    return this.app.AppEmbedModule.instance.getAlertMsg() ?? ''
  }

  /** The web page that lies over everything else, or null. */
  get page() {
    // The scene is the last child, apart from the node of the sounds, which is made anew at each logout.
    const scene = this.app.stage.root.children.findLast(({ name }) => name !== 'AudioNode') as UiComponent
    const view = scene.getChild('Canvas.WebView')
    if (view?.visual?.kind !== 'web') return null
    return {
      url: new URL(view.visual.url, 'http://127.0.0.1:8080').href,
      goTo: (address: string) => view.emit('navigate', address),
      close: () => scene.getChild('Canvas.Close')!.emit('click'),
    }
  }

  /** Whether a question, a wait or a screen of the login lies over the place where the player is. */
  get isCovered(): boolean {
    return this.shown.some((name) => /^(Tovi|Protocol|Compliance|Alert|Waiting|ResLoading)/.test(name))
  }

  /** The topmost part of this name that the player can see, or null. */
  find(name: string): Node | null {
    for (const each of this.all.toReversed()) {
      const part = each.getChild(name)
      if (part && isVisible(part)) return part
    }
    // The part may lie deeper than a screen's own children, for example on one of its pages.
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

  /** Presses an item of a list. */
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
