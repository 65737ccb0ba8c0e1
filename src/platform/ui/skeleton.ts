import type { Node } from '../engine/node'
import { UiLoader } from './loader'
import type { ComponentDef } from './package'
import { delayedCall, killTweens } from './tween'

/** An animation that is missing, or that never ends, counts as ended after this many seconds. */
const STAND_IN = 1

interface Entry {
  name: string
  loop: boolean
  onEnd?: () => void
}

/** Shows a component and plays the component's transitions as skeletal animations. */
export class UiSkeleton extends UiLoader {
  private current: Entry | null = null
  private readonly next: Entry[] = []
  private readonly timer = {}

  /** Whether there is a component to animate. */
  get ready(): boolean {
    return this.content !== null
  }
  get playing(): boolean {
    return this.current !== null
  }
  get animationName(): string {
    return this.current?.name ?? ''
  }
  get animations(): string[] {
    return this.content?.transitionNames ?? []
  }

  /**
   * Plays an animation at once. `onEnd` is called once, even if the skeleton lacks the animation. For a loop, `onEnd`
   * isn't called.
   */
  play(name: string, loop = false, onEnd?: () => void): void {
    this.stop()
    this.begin({ name, loop, onEnd })
  }

  /** Plays the animation after the running one and those already queued. A running loop is replaced at once. */
  queue(name: string, loop = false, onEnd?: () => void): void {
    if (this.current && !this.current.loop) this.next.push({ name, loop, onEnd })
    else this.play(name, loop, onEnd)
  }

  /** Stops all animations without calling `onEnd`, and undoes what the running one has changed. */
  stop(): void {
    killTweens(this.timer)
    if (this.current) this.content?.getTransition(this.current.name)?.stop()
    this.current = null
    this.next.length = 0
  }

  protected override clear(): void {
    this.stop()
    super.clear()
  }

  private begin(entry: Entry): void {
    this.current = entry
    const transition = this.content?.getTransition(entry.name)
    // Undoes the last run, so that the animation begins as it did the first time.
    transition?.rewind()
    const ends = transition && Number.isFinite(transition.seconds)
    const end = entry.loop ? undefined : () => this.ended(entry)
    transition?.play(ends ? end : undefined, entry.loop ? -1 : 1)
    if (!ends && end) delayedCall(STAND_IN, () => !this.isDisposed && end(), this.timer)
  }

  private ended(entry: Entry): void {
    if (this.current !== entry) return
    this.current = null
    const next = this.next.shift()
    if (next) this.begin(next)
    entry.onEnd?.()
  }
}

/**
 * Shows a skeleton in `holder`. The skeleton's pivot (by default its middle) lies at the holder's top left corner.
 * Other skeletons in `holder` are hidden, but kept for later calls.
 */
export function skeletonAt(holder: Node, data: ComponentDef): UiSkeleton {
  const kept = holder.children.filter((child) => child instanceof UiSkeleton)
  const shown = kept.find((each) => each.content?.def === data) ?? holder.addChild(skeletonOf(data))
  for (const each of kept) {
    each.stop()
    each.visible = each === shown
  }
  return shown
}

function skeletonOf(data: ComponentDef): UiSkeleton {
  const skeleton = new UiSkeleton()
  const [x, y] = data.pivot ?? [0.5, 0.5]
  skeleton.showComponent(data)
  skeleton.setPivot(x, y, true)
  skeleton.touchable = false
  return skeleton
}
