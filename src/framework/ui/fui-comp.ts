// biome-ignore-all lint/complexity/noThisInStatic: the statics open the class that they are called on

import { type BusEvent, type BusListener, mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { guarded, reportError } from '../../platform/base/errors'
import type { Node } from '../../platform/engine/node'
import { UiComponent } from '../../platform/ui/component'
import { createObject } from '../../platform/ui/factory'
import type { UiObject } from '../../platform/ui/object'
import { ensureUiRoot } from '../../platform/ui/root'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import { timer } from '../core/timer'
import { type CompLinks, FuiExtensionManager } from './fui-extension-manager'
import { FuiGate, type GateState } from './fui-gate'
import { FuiPackageManager, type PackSpec } from './fui-package-manager'
import { clearAway, screenNumber } from './screen-change'
import { tellNotLoaded } from './tell'

/** What every creation can be told, beside the screen's own data. */
export interface CreateOptions {
  /** When one of exactly this class is open or loading already, it comes to the front instead, as it is. */
  onlyOne?: boolean
  /** The place among the siblings; on top by default. */
  index?: number
  /** False lets touches through while the screen loads. */
  gate?: boolean
  /** A window in the middle, with everything behind it darkened and out of reach. */
  isModal?: boolean
}

/** What a class tells of itself so that it can be opened. */
export interface ScreenClass<T extends FuiComp> {
  new (): T
  /** The UI packages that have to be loaded. */
  readonly PACKS: readonly PackSpec[]
  /** The package and the component in it that is built. */
  readonly MAIN_PACK: string
  readonly MAIN_NAME: string
  /**
   * Classes for components inside it. A getter, so that loading this file needs no other screen; one of type
   * `CompLinks` where other screens derive from the class.
   */
  readonly COMP_LINKS?: CompLinks
}

/** Data can be left out where the screen can do without any. */
type Options<T extends FuiComp> =
  Partial<T['createData']> extends T['createData'] ? [options?: T['createData']] : [options: T['createData']]

type Kinds = Record<string, abstract new (...args: never[]) => UiObject>
type Parts<K extends Kinds> = { readonly [Name in keyof K]: InstanceType<K[Name]> }

/** What the constructors of a running creation take over. The first of them is that of the requested component. */
interface Creation {
  options: CreateOptions | null
  packs: readonly PackSpec[]
  readonly members: FuiComp[]
}

let creation: Creation | null = null

/**
 * The base of every screen, window and widget. A class names its package and component, its children and what it is
 * opened with; the base loads, builds and mounts it. What it hears, schedules and uses ends with it.
 */
export class FuiComp<Data = unknown> extends UiComponent {
  private static readonly attached = new Set<FuiComp>()
  /** The mounts that still load, by class, each with the screen that it is meant for. */
  private static readonly mounting = new Map<object, { view: Promise<FuiComp>; screen: number }>()

  /** What it was opened with; empty for one that was built as a part of another. */
  readonly createData: Data & CreateOptions

  private readonly packs: readonly PackSpec[]
  private readonly timers = new Set<string>()
  private readonly wanted: { kinds: Kinds; found: Record<string, UiObject> }[] = []
  private alive = false
  private fullScreen = false

  constructor() {
    super()
    timer.start()
    this.createData = (creation?.options ?? {}) as Data & CreateOptions
    this.packs = creation?.packs ?? []
    if (!creation) return
    creation.options = null
    creation.packs = []
    creation.members.push(this)
  }

  // Opening

  /** Opens it on the UI root, as large as that or in its own size. */
  static mountToRoot<T extends FuiComp>(
    this: ScreenClass<T>,
    fullScreen = false,
    ...[options]: Options<T>
  ): Promise<T> {
    return FuiComp.mount(this, null, fullScreen, options)
  }

  /** The same for a caller with no way on of its own: a failure gives null, and a player who has waited hears of it. */
  static mountOrTell<T extends FuiComp>(
    this: ScreenClass<T>,
    fullScreen = false,
    ...[options]: Options<T>
  ): Promise<T | null> {
    return FuiComp.mount(this, null, fullScreen, options).catch(() => {
      if (options?.gate !== false) tellNotLoaded()
      return null
    })
  }

  /** Opens it inside another object; it isn't opened when that is gone by the time everything has loaded. */
  static mountTo<T extends FuiComp>(
    this: ScreenClass<T>,
    parent: Node | null,
    fullScreen = false,
    ...[options]: Options<T>
  ): Promise<T> {
    return FuiComp.mount(this, parent, fullScreen, options)
  }

  /** Loads and builds it; the caller finds it a place. */
  static createAsync<T extends FuiComp>(this: ScreenClass<T>, ...[options]: Options<T>): Promise<T> {
    return load(this, options ?? {}, null)
  }

  /** Builds it at once, from packages that are loaded already. */
  static create<T extends FuiComp>(this: ScreenClass<T>, ...[options]: Options<T>): T {
    FuiPackageManager.addRefForPackages(this.PACKS)
    return build(this, options ?? {}, this.PACKS)
  }

  private static async mount<T extends FuiComp>(
    type: ScreenClass<T>,
    parent: Node | null,
    fullScreen: boolean,
    options: CreateOptions = {},
  ): Promise<T> {
    const place = parent ?? ensureUiRoot()
    const open = options.onlyOne && [...FuiComp.attached].find((view) => view.constructor === type)
    if (open) return place.addChildAt(open as T, options.index ?? place.numChildren)
    const screen = screenNumber()
    const coming = FuiComp.mounting.get(type)
    if (options.onlyOne && coming?.screen === screen) return coming.view as Promise<T>

    const mounting = load(type, options, place).then((view) => {
      try {
        if (view.isAlive) view.attach(place, fullScreen, options.index)
        // Too late for its screen. Its opener gets it first, and then sees it go as he would have with that screen.
        if (!parent && screen !== screenNumber()) clock.setTimeout(() => clearAway(view), 0)
        return view
      } catch (error) {
        view.dispose()
        fail(type, error)
      }
    })
    FuiComp.mounting.set(type, { view: mounting, screen })
    try {
      return await mounting
    } finally {
      if (FuiComp.mounting.get(type)?.view === mounting) FuiComp.mounting.delete(type)
    }
  }

  /** Whether touches are blocked while screens load. */
  static setGateEnabled(enabled: boolean): void {
    FuiGate.setEnabled(enabled)
  }
  static onGateStateChange(listener: (state: GateState) => void): void {
    FuiGate.onGateStateChange(listener)
  }

  // What a screen says of itself, in this order. The base's own hooks are empty.

  /** All children are there. */
  protected bindUi(): void {}
  /** The time to listen to the bus. */
  protected registEvents(): void {}
  /** Shows the data that it was opened with. */
  protected onUiLoad(_data: this['createData']): void {}
  /** It has found its place by a mount. */
  protected onUiAttached(): void {}
  /** The window has another size; a full screen has followed already. */
  protected onWinSizeChanged(): void {}
  /** For what doesn't end by itself. Children are disposed by now. */
  protected unregistEvents(): void {}
  protected onDispose(): void {}

  /** What the back key does to it while it lies on top, where it has no button that closes it. */
  onBackKey?(): void

  // For screens

  /**
   * The children by name and kind, for a field: `ui = this.parts({ btn_ok: UiButton })`. They are there from
   * `bindUi` on. One that the package lacks fails the creation; for one that may be missing there is `getChild`.
   */
  protected parts<K extends Kinds>(kinds: K): Parts<K> {
    const found: Record<string, UiObject> = {}
    this.wanted.push({ kinds, found })
    return found as Parts<K>
  }

  /** Hears an event of the bus, as a method of this component, for as long as it lives. */
  protected listen<E extends BusEvent>(event: E, listener: BusListener<E>): void {
    if (!this.isDisposed) mvc.on(event, listener, this)
  }

  /** False as soon as it is disposed: to be asked after every wait. */
  get isAlive(): boolean {
    return this.alive
  }

  /** Runs the task every so many milliseconds, without `times` for as long as the component lives. */
  schedule(interval: number, task: () => void, times = Number.POSITIVE_INFINITY): string {
    let left = Math.floor(times)
    if (this.isDisposed || left <= 0) return ''
    const id = timer.setInterval(
      () => {
        if (--left <= 0) this.cancelSchedule(id)
        this.run(task)
      },
      this,
      Math.max(0, interval),
    )
    this.timers.add(id)
    return id
  }

  /** Runs the task once. Without a delay it runs on the host's next turn and has no handle. */
  scheduleOnce(delay: number, task: () => void): string {
    if (this.isDisposed) return ''
    const id = timer.setTimeout(
      () => {
        this.timers.delete(id)
        if (!this.isDisposed) this.run(task)
      },
      this,
      Math.max(0, delay),
    )
    if (id) this.timers.add(id)
    return id
  }

  cancelSchedule(id: string): void {
    if (this.timers.delete(id)) timer.clear(id)
  }

  cancelAllSchedules(): void {
    for (const id of this.timers) this.cancelSchedule(id)
  }

  // The base's own work

  override constructed(): void {
    this.alive = true
    this.listen(EVT.WinSizeChanged, this.followWindow)
    for (const { kinds, found } of this.wanted) for (const name in kinds) found[name] = this.part(name, kinds[name]!)
    this.bindUi()
    this.registEvents()
    this.onUiLoad(this.createData)
  }

  /** For windows: it stands in its place, and the screen's own hook comes next. */
  protected placed(): void {}

  private attach(place: Node, fullScreen: boolean, index = place.numChildren): void {
    this.fullScreen = fullScreen
    if (fullScreen) this.setSize(place.width, place.height)
    place.addChildAt(this, index)
    FuiComp.attached.add(this)
    this.placed()
    this.onUiAttached()
  }

  private part(name: string, kind: Kinds[string]): UiObject {
    const child: object | null = this.getChild(name)
    if (child instanceof kind) return child
    const found = child ? `is a ${child.constructor.name}, not a ${kind.name}` : 'is missing'
    throw new Error(`${this.constructor.name}: the child "${name}" ${found}`)
  }

  private run(task: () => void): void {
    try {
      task.call(this)
    } catch (error) {
      logger.error(`[App-FuiComp] ${this.constructor.name} schedule 执行异常`, error)
    }
  }

  private followWindow(): void {
    const { parent } = this
    if (!parent) return
    if (this.fullScreen) this.setSize(parent.width, parent.height)
    else if (this.createData.isModal) this.center()
    this.onWinSizeChanged()
  }

  protected override onDisposed(): void {
    super.onDisposed()
    const { alive } = this
    this.alive = false
    this.cancelAllSchedules()
    mvc.offAll(this)
    FuiComp.attached.delete(this)
    FuiPackageManager.releasePackages(this.packs)
    if (!alive) return
    guarded('unregistEvents', () => this.unregistEvents())
    guarded('onDispose', () => this.onDispose())
  }
}

/** Who opens a screen gives the player a way on; that it is broken must not get lost over that. */
function fail({ MAIN_PACK, MAIN_NAME }: ScreenClass<FuiComp>, error: unknown): never {
  reportError(error, `${MAIN_PACK}/${MAIN_NAME}`)
  throw error
}

/** Touches are blocked from the first step until it stands or has failed. */
async function load<T extends FuiComp>(type: ScreenClass<T>, options: CreateOptions, place: Node | null): Promise<T> {
  const gated = options.gate !== false && FuiGate.acquire()
  try {
    const packs = await FuiPackageManager.ensurePackages(type.PACKS).catch((error) => fail(type, error))
    if (!place?.isDisposed) return build(type, options, packs)
    FuiPackageManager.releasePackages(packs)
    throw new Error(`${type.MAIN_NAME}: its parent is gone`)
  } finally {
    if (gated) FuiGate.release()
  }
}

/** Takes over the references to the packages; the component gives them back when it goes. */
function build<T extends FuiComp>(type: ScreenClass<T>, options: CreateOptions, packs: readonly PackSpec[]): T {
  const outer = creation
  const own: Creation = { options, packs, members: [] }
  creation = own
  try {
    FuiExtensionManager.register(type.COMP_LINKS ?? {}, type.PACKS)
    return createObject(type.MAIN_PACK, type.MAIN_NAME, type)
  } catch (error) {
    for (const member of own.members) member.dispose()
    FuiPackageManager.releasePackages(own.packs)
    fail(type, error)
  } finally {
    creation = outer
  }
}
