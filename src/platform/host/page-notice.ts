import { clock } from '../base/clock'

type Button = [label: string, press: () => void]

let standing: HTMLElement | null = null

/**
 * Words of the page itself, for when the app can't speak or lacks the files for it. One notice stands at a time, the
 * first. Gives what takes it away.
 */
export function showNotice(text: string, buttons: Button[], look = 'notice'): () => void {
  if (standing) return () => {}
  const box = document.createElement('main')
  const close = () => {
    box.remove()
    standing = null
  }
  box.className = look
  box.append(
    text,
    ...buttons.map(([label, press]) => {
      const button = document.createElement('button')
      button.textContent = label
      button.onclick = () => {
        close()
        press()
      }
      return button
    }),
  )
  // Otherwise the app feels the finger too.
  box.onpointerdown = (event) => event.stopPropagation()
  const landscape = document.getElementById('stage') ?? document.body
  landscape.append(box)
  standing = box
  return close
}

/** Milliseconds. */
const SLOW = 3000

/** Says so when the app takes long to come. Where it can't come at all, the words stay. */
export async function tellWhileSlow<T>(work: Promise<T>): Promise<T> {
  let close = () => {}
  const timer = clock.setTimeout(() => {
    close = showNotice('网络不佳，正在连接…', [['重新进入', () => location.reload()]])
  }, SLOW)
  const result = await work
  clock.clearTimeout(timer)
  close()
  return result
}
