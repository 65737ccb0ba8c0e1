import type { Node } from '../engine/node'
import { owners } from './owners'

/** Pages of the pay service end at an address of this scheme, which no browser can open. */
const APP_SCHEME = /^qzgame:\/\//

export function createWebPage(node: Node): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.referrerPolicy = 'no-referrer'
  owners.set(frame, node)
  return frame
}

/** Opens http and https addresses only: others could run in the app's own name. Addresses may carry secrets. */
export function openWebPage(frame: HTMLIFrameElement, url: string): void {
  const address = URL.canParse(url, location.href) ? new URL(url, location.href) : null
  if (!address || !/^https?:$/.test(address.protocol)) {
    frame.setAttribute('sandbox', '')
    frame.src = 'about:blank'
    return
  }
  // A page of our own origin could lift its own restrictions if it kept that origin.
  const foreign = address.origin !== location.origin
  frame.setAttribute('sandbox', `allow-scripts allow-forms allow-popups${foreign ? ' allow-same-origin' : ''}`)
  // Until it has come, what lies behind it shows.
  frame.removeAttribute('data-loaded')
  frame.onload = () => {
    frame.setAttribute('data-loaded', '')
    owners.get(frame)?.emit('loaded')
  }
  frame.src = address.href
}

/** A page inside can't lead ours anywhere, but it can tell where it wanted to go: 'navigate' with the address. */
export function runWebPages(stage: HTMLElement, signal: AbortSignal): void {
  window.addEventListener(
    'message',
    ({ source, data }) => {
      if (typeof data !== 'string' || !APP_SCHEME.test(data)) return
      for (const frame of stage.querySelectorAll('iframe'))
        if (frame.contentWindow === source) owners.get(frame)?.emit('navigate', data)
    },
    { signal },
  )
}
