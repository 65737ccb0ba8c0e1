import { logger } from '../../framework/core/logger'
import { clock, type TimerId } from '../../platform/base/clock'
import { uiRoot } from '../../platform/ui/root'
import { ToastComp } from './toast-comp'

interface Toast {
  title: string
  /** Seconds. */
  duration: number
}

const MAX_QUEUE = 10
const DEFER_FRAME_MS = 33
const DEFER_MAX_ATTEMPTS = 30

/** Shows one toast at a time. Further toasts wait in a queue, which holds each text only once. */
export class ToastMgr {
  private static _instance: ToastMgr | undefined

  static get instance(): ToastMgr {
    ToastMgr._instance ??= new ToastMgr()
    return ToastMgr._instance
  }

  private readonly queue: Toast[] = []
  private current: { title: string; view: ToastComp } | null = null
  private mounting: Toast | null = null
  private deferred = 0
  private retry: TimerId = 0

  show(title: string, duration = 2): void {
    if (typeof title !== 'string' || !title) return
    this.add({ title, duration })
    this.flush()
  }

  private add(toast: Toast): void {
    const { current, mounting, queue } = this
    const waiting = queue.find(({ title }) => title === toast.title)
    if (current?.view.isAlive && current.view.isShowing && current.title === toast.title)
      current.view.refreshDuration(toast.duration)
    else if (mounting?.title === toast.title) return
    else if (waiting) waiting.duration = toast.duration
    else {
      if (queue.length >= MAX_QUEUE) queue.shift()
      queue.push(toast)
    }
  }

  private flush(): void {
    const { current, queue } = this
    if (this.mounting) return
    if (current?.view.isAlive) {
      // If other toasts wait, removes the current toast, unless it is still appearing. `onDisposed` then calls `flush`
      // again.
      if (!current.view.isShowing && queue.length > 0) current.view.finishNow()
      return
    }
    this.current = null
    clock.clearTimeout(this.retry)
    if (queue.length > 0 && !isLaidOut() && this.deferred < DEFER_MAX_ATTEMPTS) {
      this.retry = clock.setTimeout(() => {
        this.deferred++
        this.flush()
      }, DEFER_FRAME_MS)
      return
    }
    this.deferred = 0
    const next = queue.shift()
    if (next) this.mount(next)
  }

  private async mount(toast: Toast): Promise<void> {
    this.mounting = toast
    try {
      const view = await ToastComp.mountToRoot(false, { ...toast, onDisposed: () => this.flush() })
      this.current = { title: toast.title, view }
    } catch (error) {
      logger.error('ToastComp: 挂载 ToastComp 失败', error)
    }
    this.mounting = null
    this.flush()
  }
}

/** Whether the screen is at least as wide as it is high. It may still be upright for a moment when the app starts. */
function isLaidOut(): boolean {
  const root = uiRoot()
  return !!root && root.width > 0 && root.height > 0 && root.width >= root.height
}
