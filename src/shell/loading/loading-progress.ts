export enum LoadingStep {
  None = 0,
  Check = 1,
  ContentUpdate = 2,
  Hotupdate = 3,
  LoadRes = 4,
}

interface Pace {
  /** Where the bar stands when the step ends, in percent. */
  target: number
  /**
   * How far the bar moves in each tick, in percent. With "run", the bar is fast at first and slows down near `target`.
   */
  tick: number | 'run'
}

/** How the bar moves in each step. During a hot update, the bar shows how much was downloaded. */
const PACES: Record<LoadingStep, Pace> = {
  [LoadingStep.None]: { target: 0, tick: 'run' },
  [LoadingStep.Check]: { target: 5, tick: 'run' },
  [LoadingStep.ContentUpdate]: { target: 30, tick: 1 },
  [LoadingStep.Hotupdate]: { target: 90, tick: 0 },
  [LoadingStep.LoadRes]: { target: 100, tick: 'run' },
}

const megabytes = (bytes: number) => (bytes / 1024 / 1024).toFixed(2)

/** How far the loading has come, as the bar shows it. */
export class LoadingProgress {
  step = LoadingStep.None
  /** How full the bar is, in percent. */
  current = 0
  /** How many bytes of the hot update were downloaded. `total` is the size of the whole update. */
  downloaded = 0
  total = 0

  /** Begins a step. If the bar hasn't reached the end of the previous step yet, the bar jumps there. */
  enter(step: LoadingStep): void {
    this.current = PACES[this.step].target
    this.step = step
  }

  tick(): void {
    const { target, tick } = PACES[this.step]
    const left = target - this.current
    if (left > 0) this.current += tick === 'run' ? Math.min(left, 20, Math.max(2, Math.ceil(0.2 * left))) : tick
  }

  /** `share` is the part that was downloaded, from 0 to 1. */
  hotUpdate(share: number, downloaded: number, total: number): void {
    this.current = 30 + 60 * share
    this.downloaded = downloaded
    this.total = total
  }

  get isFull(): boolean {
    return this.step === LoadingStep.LoadRes && this.current >= 100
  }

  get tip(): string {
    const percent = Math.floor(this.current)
    if (percent < 5) return '正在检查更新...'
    if (percent < 30) return '正在更新配置...'
    if (percent >= 90) return '正在加载资源...'
    if (this.total < 1024) return '正在检测更新...'
    return `正在热更新... ${megabytes(this.downloaded)}MB/${megabytes(this.total)}MB`
  }
}
