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

/** Options that every screen takes beside its own data. */
export interface CreateOptions {
  /**
   * If a screen of exactly this class is already open or loading, no second one is opened. The first one comes to the
   * front, and keeps its old data.
   */
  onlyOne?: boolean
  /** The index among the children of the parent. By default, the screen is added in front of all other children. */
  index?: number
  /** False lets touches through while the screen loads. */
  gate?: boolean
  /**
   * Whether the component is a window in the middle of the screen, with everything behind it darkened and out of reach.
   */
  isModal?: boolean
}

/** The static members that a class needs, so that `FuiComp` can open it as a screen. */
export interface ScreenClass<T extends FuiComp> {
  new (): T
  /** The UI packages that have to be loaded. */
  readonly PACKS: readonly PackSpec[]
  /** The package that contains the component from which the screen is built. */
  readonly MAIN_PACK: string
  /** The name of the component in `MAIN_PACK` from which the screen is built. */
  readonly MAIN_NAME: string
  /**
   * The classes of the components inside the screen. Write a getter, because the files of these classes may load after
   * the screen's file. If other screens derive from the class, give the getter the type `CompLinks`.
   */
  readonly COMP_LINKS?: CompLinks
}

/** The options can be left out if all fields of the screen's data are optional. */
type Options<T extends FuiComp> =
  Partial<T['createData']> extends T['createData'] ? [options?: T['createData']] : [options: T['createData']]

type Kinds = Record<string, abstract new (...args: never[]) => UiObject>
type Parts<K extends Kinds> = { readonly [Name in keyof K]: InstanceType<K[Name]> }

/**
 * The data of the component that is being built. The constructor gets no arguments, so it takes `options` and `packs`
 * from here. `members` lists the component and all components inside.
 */
interface Creation {
  options: CreateOptions | null
  packs: readonly PackSpec[]
  readonly members: FuiComp[]
}

let creation: Creation | null = null

/**
 * Base of all screens, windows and their parts. Loads the packages that a class names, builds the component and puts it
 * on the screen. When the component is disposed, its listeners and timers end, and its packages are released.
 */
export class FuiComp<Data = unknown> extends UiComponent {
  private static readonly attached = new Set<FuiComp>()
  /**
   * The screens that are still loading, at most one for each class. `screen` is the `screenNumber` at the moment of
   * opening.
   */
  private static readonly mounting = new Map<object, { view: Promise<FuiComp>; screen: number }>()

  /** The data with which the component was opened; empty for a component that was built as a part of another. */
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

  /** Opens the screen on the UI root: as large as the root if `fullScreen`, otherwise in its own size. */
  static mountToRoot<T extends FuiComp>(
    this: ScreenClass<T>,
    fullScreen = false,
    ...[options]: Options<T>
  ): Promise<T> {
    return FuiComp.mount(this, null, fullScreen, options)
  }

  /**
   * Like `mountToRoot`, but when the screen can't be opened, tells the player so and gives null. With `gate: false` the
   * player isn't told, because he wasn't kept waiting for the screen.
   */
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

  /** Opens the screen inside `parent`. Fails when `parent` is disposed before everything has loaded. */
  static mountTo<T extends FuiComp>(
    this: ScreenClass<T>,
    parent: Node | null,
    fullScreen = false,
    ...[options]: Options<T>
  ): Promise<T> {
    return FuiComp.mount(this, parent, fullScreen, options)
  }

  /** Loads and builds the screen without showing it. The caller adds the screen to another object. */
  static createAsync<T extends FuiComp>(this: ScreenClass<T>, ...[options]: Options<T>): Promise<T> {
    return load(this, options ?? {}, null)
  }

  /** Builds the screen at once. Its packages must already be loaded. */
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
        // If the player has gone to another screen meanwhile, dispose `view`, but only after the caller has received
        // `view`. The caller then finds `view` disposed, like any screen that the player has left.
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

  /** Sets whether touches are blocked while a screen loads. */
  static setGateEnabled(enabled: boolean): void {
    FuiGate.setEnabled(enabled)
  }
  static onGateStateChange(listener: (state: GateState) => void): void {
    FuiGate.onGateStateChange(listener)
  }

  // Hooks for derived classes, in the order in which they run. All are empty here.

  /** Runs as soon as all children are built. */
  protected bindUi(): void {}
  /** Add the listeners for buttons and for events of the bus here. */
  protected registEvents(): void {}
  /** Show the data with which the screen was opened here. */
  protected onUiLoad(_data: this['createData']): void {}
  /** Runs when `mountToRoot`, `mountOrTell` or `mountTo` has added the component to its parent. */
  protected onUiAttached(): void {}
  /** Runs when the size of the window has changed. A component that fills the screen already has its new size. */
  protected onWinSizeChanged(): void {}
  /**
   * Runs when the component and its children have been disposed. End here what the component has begun without `listen`
   * or `schedule`.
   */
  protected unregistEvents(): void {}
  protected onDispose(): void {}

  /** Runs when the back key is pressed while this component is on top and has no button that closes it. */
  onBackKey?(): void

  /**
   * Gives children by name and class. Assign the result to a field: `ui = this.parts({ btn_ok: UiButton })`. The
   * children can be used from `bindUi` on. When a child is missing or of another class, the component can't be opened.
   * For a child that may be missing, use `getChild`.
   */
  protected parts<K extends Kinds>(kinds: K): Parts<K> {
    const found: Record<string, UiObject> = {}
    this.wanted.push({ kinds, found })
    return found as Parts<K>
  }

  /** Listens to an event of the bus until the component is disposed. `listener` runs with the component as `this`. */
  protected listen<E extends BusEvent>(event: E, listener: BusListener<E>): void {
    if (!this.isDisposed) mvc.on(event, listener, this)
  }

  /** False as soon as the component is disposed. Check this after every `await`. */
  get isAlive(): boolean {
    return this.alive
  }

  /**
   * Calls `task` every `interval` milliseconds, `times` times or until the component is disposed. Returns the id for
   * `cancelSchedule`.
   */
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

  /**
   * Calls `task` once after `delay` milliseconds. With a delay of 0, `task` runs right after the running code, and
   * can't be cancelled.
   */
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

  override constructed(): void {
    this.alive = true
    this.listen(EVT.WinSizeChanged, this.followWindow)
    for (const { kinds, found } of this.wanted) for (const name in kinds) found[name] = this.part(name, kinds[name]!)
    this.bindUi()
    this.registEvents()
    this.onUiLoad(this.createData)
  }

  /** For windows: runs when the component has been added to its parent, before `onUiAttached`. */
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

/** Reports the error here, because callers of `mountToRoot` only tell the player that something has failed. */
function fail({ MAIN_PACK, MAIN_NAME }: ScreenClass<FuiComp>, error: unknown): never {
  reportError(error, `${MAIN_PACK}/${MAIN_NAME}`)
  throw error
}

/**
 * Loads the packages and builds the component. `FuiGate` blocks touches until the component is built or the load has
 * failed.
 */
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

/** Builds the component, which releases `packs` when it is disposed. */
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
