import { type ClockSource, machineClock, type TimerId } from '../base/clock'

/**
 * Milliseconds between two frames of a hidden page. Nobody sees these frames, but code that waits for a frame must go
 * on.
 */
const HIDDEN_FRAME = 100

const TICKER = 'let id; onmessage = ({ data }) => { clearInterval(id); if (data) id = setInterval(postMessage, 16, 0) }'

/**
 * If the device's clock and `performance.now()` drift apart by more than this many milliseconds, the device's clock was
 * set or the device has slept. `steadyTime` then corrects its time.
 */
const JUMP = 1000

/**
 * Returns a time in milliseconds that never runs backwards, even if the device's clock is set back. If the device's
 * clock jumps forward, so does this time, because some browsers count no time while the device sleeps.
 */
function steadyTime(): () => number {
  const lead = () => Date.now() - performance.now()
  let known = lead()
  let start = known
  return () => {
    const gained = lead() - known
    if (Math.abs(gained) > JUMP) {
      known += gained
      start += Math.max(0, gained)
    }
    return Math.floor(start + performance.now())
  }
}

/**
 * The clock of a page. While the page is hidden, a worker runs the timers. Browsers run a hidden page's own timers only
 * once a second or less, which is too slow for the connections to the servers.
 */
export function pageClock(): ClockSource {
  const machine = machineClock()
  const now = steadyTime()
  const timers = new Map<TimerId, { at: number; run: () => void }>()
  let frames: (() => void)[] = []
  let requested = false
  let lastFrame = 0

  const runFrames = () => {
    lastFrame = now()
    const due = frames
    frames = []
    for (const run of due) run()
  }

  const tick = () => {
    if (!document.hidden) return
    const time = now()
    const due = [...timers].filter(([, timer]) => timer.at <= time).sort(([a, x], [b, y]) => x.at - y.at || a - b)
    for (const [id, { run }] of due) {
      if (!timers.delete(id)) continue
      machine.clearTimeout(id)
      run()
    }
    if (time - lastFrame >= HIDDEN_FRAME) runFrames()
  }

  const ticker = startTicker(tick)
  const follow = () => ticker?.postMessage(document.hidden)
  document.addEventListener('visibilitychange', follow)
  follow()

  return {
    now,
    date: machine.now,
    setTimeout(run, ms) {
      const id = machine.setTimeout(() => {
        timers.delete(id)
        run()
      }, ms)
      timers.set(id, { at: now() + Math.max(0, ms || 0), run })
      return id
    },
    clearTimeout(id) {
      timers.delete(id)
      machine.clearTimeout(id)
    },
    requestFrame(run) {
      frames.push(run)
      if (requested) return
      requested = true
      machine.requestFrame(() => {
        requested = false
        runFrames()
      })
    },
  }
}

/**
 * Starts the worker that calls `tick` while the page is hidden. Null if the browser can't start a worker. Without a
 * worker, the timers of a hidden page are slow.
 */
function startTicker(tick: () => void): Worker | null {
  try {
    const worker = new Worker(URL.createObjectURL(new Blob([TICKER], { type: 'text/javascript' })))
    worker.onmessage = tick
    return worker
  } catch {
    return null
  }
}
