import type { Node } from '../engine/node'
import { owners } from './owners'

/**
 * The scheme of the addresses to which the pay service leads after a payment. Browsers can't open such an address, so
 * the app gets the address by the event 'navigate'.
 */
const APP_SCHEME = /^qzgame:\/\//

export function createWebPage(node: Node): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.referrerPolicy = 'no-referrer'
  owners.set(frame, node)
  return frame
}

/** Opens only http and https addresses. Others, such as "javascript:", could run code with the app's rights. */
export function openWebPage(frame: HTMLIFrameElement, url: string): void {
  const address = addressOf(url)
  if (!address || !/^https?:$/.test(address.protocol)) {
    frame.setAttribute('sandbox', '')
    frame.src = 'about:blank'
    return
  }
  // Pages of the app's own origin don't get `allow-same-origin`, because with this permission they could remove their
  // own sandbox.
  const foreign = address.origin !== location.origin
  frame.setAttribute('sandbox', `allow-scripts allow-forms allow-popups${foreign ? ' allow-same-origin' : ''}`)
  // Makes the frame's background transparent until the new page has loaded. The style sheet gives only frames with this
  // attribute a white background, and `onload` sets the attribute again.
  frame.removeAttribute('data-loaded')
  frame.onload = () => {
    frame.setAttribute('data-loaded', '')
    owners.get(frame)?.emit('loaded')
  }
  frame.src = address.href
}

function addressOf(url: string): URL | null {
  try {
    return new URL(url, location.href)
  } catch {
    return null
  }
}

/**
 * If the page in a frame posts an address of `APP_SCHEME` as a message, the frame's node sends 'navigate' with this
 * address.
 */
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
