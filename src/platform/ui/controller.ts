import { Emitter, type Listener } from '../base/emitter'

/** A list of named pages, one of which is selected. Children of the component can look different on each page. */
export class UiController {
  private index = 0
  private emitter: Emitter | null = null

  constructor(
    readonly name: string,
    readonly pages: readonly string[],
    /**
     * The component. Its `applyPages` changes the children to the new page, before the listeners to 'changed' are
     * called.
     */
    private readonly owner: { applyPages(controller: string): void },
  ) {}

  get selectedIndex(): number {
    return this.index
  }
  /** Selects the page with this index. Does nothing if there is no such page. */
  set selectedIndex(value: number) {
    if (value === this.index || this.pages[value] === undefined) return
    this.index = value
    this.owner.applyPages(this.name)
    this.emitter?.emit('changed', this)
  }

  get selectedPage(): string {
    return this.pages[this.index] ?? ''
  }
  set selectedPage(name: string) {
    this.selectedIndex = this.pages.indexOf(name)
  }

  get pageCount(): number {
    return this.pages.length
  }

  hasPage(name: string): boolean {
    return this.pages.includes(name)
  }

  /** Selects a page by its index or its name. */
  select(page: number | string): void {
    if (typeof page === 'number') this.selectedIndex = page
    else this.selectedPage = page
  }

  /** Listens to 'changed', which is sent whenever the player or code selects another page. */
  on(name: 'changed', listener: (controller: UiController) => void, owner?: unknown): void {
    this.emitter ??= new Emitter()
    this.emitter.on(name, listener as Listener, owner)
  }
  off(name: 'changed', listener: (controller: UiController) => void, owner?: unknown): void {
    this.emitter?.off(name, listener as Listener, owner)
  }
  offAll(owner: unknown): void {
    this.emitter?.offAll(owner)
  }
}
