import { guarded } from '../base/errors'
import { type Node, watchTree } from '../engine/node'
import { usePictureLoader } from '../engine/pictures'
import { STAGE_EVENT, stage } from '../engine/stage'
import { useMeasurer } from '../ui/measure'
import { bringFocus, runFields } from './fields'
import { runKeys } from './keys'
import { keepPicture, loadPicture } from './pictures'
import { runPointers } from './pointers'
import { Renderer } from './renderer'
import styles from './stage.css?inline'
import { FONT } from './styles'
import { pageMeasurer } from './text'
import { runWebPages } from './web'

/**
 * Shows the nodes below `root` in the page's `element`, and passes touches, keys and typed text to the nodes. Returns a
 * function that stops all of this.
 */
export function mountPage(root: Node, element: HTMLElement): () => void {
  const ended = new AbortController()
  const { signal } = ended
  const sheet = document.createElement('style')
  sheet.textContent = styles
  document.head.append(sheet)
  element.classList.add('stage')
  element.style.fontFamily = FONT
  useMeasurer(pageMeasurer())
  usePictureLoader(loadPicture, keepPicture)

  const tellSize = () => stage.setWindow(element.clientWidth, element.clientHeight, devicePixelRatio)
  const watchSize = new ResizeObserver(tellSize)
  watchSize.observe(element)
  tellSize()

  const renderer = new Renderer(root, element)
  watchTree(renderer)
  // Draws after all other callbacks of this frame, because tweens may still move nodes after the stage has sent `draw`.
  const draw = () =>
    queueMicrotask(() =>
      guarded('drawing', () => {
        renderer.draw()
        bringFocus()
      }),
    )
  stage.on(STAGE_EVENT.draw, draw)

  runPointers(element, signal)
  runFields(element, signal)
  runWebPages(element, signal)
  runKeys(element, signal)

  return () => {
    ended.abort()
    watchSize.disconnect()
    stage.off(STAGE_EVENT.draw, draw)
    watchTree(null)
    useMeasurer(null)
    element.replaceChildren()
    sheet.remove()
  }
}
