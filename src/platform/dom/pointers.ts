import { activate, cancelClick, touchBegin, touchCancel, touchEnd, touchedAt, touchMove, wheel } from '../ui/input'
import { isAbove, isInReach } from '../ui/reach'
import { SLACK } from '../ui/touch'
import { nodeOf } from './owners'
import { momentOf, placesOn } from './place'

/** Passes touches, mouse and wheel to the UI runtime, in the stage's pixels, until `signal` aborts. */
export function runPointers(stage: HTMLElement, signal: AbortSignal): void {
  const pressedPointers = new Map<number, { x: number; y: number; link: HTMLElement | null }>()
  let place = placesOn(stage)

  stage.addEventListener(
    'pointerdown',
    (event) => {
      if (event.button !== 0) return
      place = placesOn(stage)
      const { x, y } = place(event)
      pressedPointers.set(event.pointerId, { x, y, link: openLink(event, x, y) })
      touchBegin(event.pointerId, x, y, momentOf(event))
    },
    { signal },
  )
  window.addEventListener(
    'pointermove',
    (event) => {
      if (!pressedPointers.has(event.pointerId)) return
      // If no button is down, the mouse was released outside the window or over a frame, where the page isn't told. So
      // the touch ends here.
      if (event.buttons === 0) {
        pressedPointers.delete(event.pointerId)
        touchCancel(event.pointerId)
        return
      }
      const { x, y } = place(event)
      touchMove(event.pointerId, x, y)
    },
    { signal },
  )
  window.addEventListener(
    'pointerup',
    (event) => {
      const start = pressedPointers.get(event.pointerId)
      if (!start) return
      pressedPointers.delete(event.pointerId)
      const { x, y } = place(event)
      const link = Math.hypot(x - start.x, y - start.y) < SLACK ? start.link : null
      if (link) cancelClick(event.pointerId)
      touchEnd(event.pointerId, x, y, momentOf(event))
      if (link) follow(link)
    },
    { signal },
  )
  window.addEventListener(
    'pointercancel',
    (event) => {
      if (pressedPointers.delete(event.pointerId)) touchCancel(event.pointerId)
    },
    { signal },
  )
  stage.addEventListener(
    'wheel',
    (event) => {
      place = placesOn(stage)
      const { x, y } = place(event)
      const step = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? 40 : 1
      wheel(x, y, event.deltaX * step, event.deltaY * step)
      event.preventDefault()
    },
    { signal, passive: false },
  )

  // Handles only clicks by a key, an assistive tool or a script. Clicks by a finger or the mouse were already handled
  // as touches.
  stage.addEventListener(
    'click',
    (event) => {
      if (event.detail > 0 || !(event.target instanceof HTMLElement)) return
      const element = event.target.closest<HTMLElement>('[role]')
      const node = element && nodeOf(element)
      if (!node) return
      if (element.dataset.link === undefined) activate(node)
      else if (isInReach(node)) follow(element)
    },
    { signal },
  )

  const isText = (target: EventTarget | null) =>
    target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
  for (const name of ['contextmenu', 'dragstart', 'selectstart'] as const)
    stage.addEventListener(name, (event) => isText(event.target) || event.preventDefault(), { signal })
  // Stops Safari from zooming the page with two fingers. The style sheet alone can't stop Safari.
  stage.addEventListener('gesturestart', (event) => event.preventDefault(), { signal })
}

/** The link at this place; null if there is none or if something above the link takes the touch. */
function openLink(event: Event, x: number, y: number): HTMLElement | null {
  const { target } = event
  const link = target instanceof Element ? target.closest<HTMLElement>('[data-link]') : null
  const node = link && nodeOf(link)
  const touched = node && touchedAt(x, y, momentOf(event))
  return touched && !isAbove(touched, node) ? link : null
}

function follow(link: HTMLElement): void {
  nodeOf(link)?.emit('link', link.dataset.link)
}
