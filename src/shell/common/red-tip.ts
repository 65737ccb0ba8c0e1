import { clock, type TimerId } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'

/** The kinds of badge, the red mark on a button. A combined badge shows the kind with the highest number. */
export enum RedTipType {
  None = 0,
  RedPoint = 1,
  NumTip = 2,
  TextTip = 3,
}

export interface RedTipState {
  readonly type: RedTipType
  readonly text: string
}

type Callback = (state: RedTipState) => void
type Release = () => void

/** The state of a badge. `subscribe` calls the callback at once and after every change. */
interface TipSource {
  get(): RedTipState
  subscribe(callback: Callback): Release
}

const NONE: RedTipState = { type: RedTipType.None, text: '' }

class TipCell implements TipSource {
  private state = NONE
  private readonly callbacks = new Set<Callback>()

  get(): RedTipState {
    return this.state
  }

  set(state: RedTipState): void {
    this.state = state
    for (const callback of [...this.callbacks]) guarded('red tip', () => callback(state))
  }

  subscribe(callback: Callback): Release {
    const own: Callback = (state) => callback(state)
    this.callbacks.add(own)
    guarded('red tip', () => callback(this.state))
    return () => this.callbacks.delete(own)
  }
}

/**
 * Combines several badges into one. The combined badge shows the state with the highest `type`. If several states have
 * this type, it shows the first of them.
 */
class CombinedTips implements TipSource {
  constructor(private readonly sources: readonly TipSource[]) {}

  get(): RedTipState {
    return this.sources.reduce((best, source) => (source.get().type > best.type ? source.get() : best), NONE)
  }

  subscribe(callback: Callback): Release {
    let last: RedTipState | null = null
    const update = () => {
      const { type, text } = this.get()
      if (type === last?.type && text === last.text) return
      last = { type, text }
      callback(last)
    }
    const releases = this.sources.map((source) => source.subscribe(update))
    return () => {
      for (const release of releases) release()
    }
  }
}

/**
 * The names of methods that are called at the end of an object's life. `subscriptionsOf` wraps these methods, so that
 * they first release the object's subscriptions.
 */
const ENDINGS = ['unregistEvents', 'onDestroy', 'onDispose', 'dispose']
const owned = new WeakMap<object, Set<Release>>()

const releaseAll = (releases: Set<Release>) => {
  for (const release of [...releases]) release()
}

/**
 * The subscriptions of `owner`. The first call wraps the methods of `owner` that `ENDINGS` names, so that these methods
 * release the subscriptions.
 */
function subscriptionsOf(owner: object): Set<Release> {
  const known = owned.get(owner)
  if (known) return known
  const releases = new Set<Release>()
  owned.set(owner, releases)
  const methods = owner as Record<string, unknown>
  for (const name of ENDINGS) {
    const end = methods[name]
    if (typeof end !== 'function') continue
    methods[name] = (...args: unknown[]) => {
      releaseAll(releases)
      return end.apply(owner, args)
    }
  }
  return releases
}

/**
 * A badge: the red mark on a button that leads to something new. The first change shows at once. If more changes follow
 * within `interval` milliseconds, only the last of them shows, when the interval is over.
 */
export class RedTip {
  private readonly cell = new TipCell()
  private readonly releases = new Set<Release>()
  private lastTime = 0
  private pending: RedTipState | null = null
  private timer: TimerId = 0
  private disposed = false

  constructor(
    private readonly interval = 1000,
    /** The state that a combined badge shows. Other badges have no `source` and keep their own state. */
    private readonly source?: TipSource,
  ) {}

  showRedPoint(): this {
    return this.show({ type: RedTipType.RedPoint, text: '' })
  }
  showRedPointIf(isDue: boolean): this {
    return isDue ? this.showRedPoint() : this.clear()
  }
  showNumTip(count: number): this {
    return this.show({ type: RedTipType.NumTip, text: String(count) })
  }
  showTextTip(text: string): this {
    return this.show({ type: RedTipType.TextTip, text })
  }
  clear(): this {
    return this.show({ ...NONE })
  }

  get(): RedTipState {
    return this.getChunk().get()
  }

  /**
   * The source of the badge's state. A combined badge takes its state from other badges; any other badge has a state of
   * its own.
   */
  getChunk(): TipSource {
    return this.source ?? this.cell
  }

  /** The subscription ends when the returned function is called, or when the owner or the badge is disposed. */
  subscribe(callback: Callback, owner?: object): Release {
    if (this.disposed) return () => {}
    const siblings = owner && subscriptionsOf(owner)
    const stop = this.getChunk().subscribe(callback)
    const release = () => {
      stop()
      this.releases.delete(release)
      siblings?.delete(release)
    }
    this.releases.add(release)
    siblings?.add(release)
    return release
  }

  subscribeBy(owner: object, callback: Callback): Release {
    return this.subscribe(callback, owner)
  }

  get isDisposed(): boolean {
    return this.disposed
  }

  dispose(): void {
    if (this.disposed) return
    this.disposed = true
    clock.clearTimeout(this.timer)
    releaseAll(this.releases)
    this.cell.set(NONE)
  }

  private show(state: RedTipState): this {
    if (this.disposed || this.source) return this
    const left = this.interval - (clock.now() - this.lastTime)
    if (left <= 0) this.apply(state)
    else {
      if (!this.pending) this.timer = clock.setTimeout(() => this.pending && this.apply(this.pending), left)
      this.pending = state
    }
    return this
  }

  private apply(state: RedTipState): void {
    clock.clearTimeout(this.timer)
    this.pending = null
    this.lastTime = clock.now()
    this.cell.set(state)
  }
}

export const createRedTip = (interval = 1000): RedTip => new RedTip(interval)

/**
 * Combines several badges into one, which shows the state with the highest `RedTipType`. Calls such as `showRedPoint`
 * do nothing on the combined badge.
 */
export const combineRedTips = (...tips: RedTip[]): RedTip =>
  new RedTip(0, new CombinedTips(tips.map((tip) => tip.getChunk())))
