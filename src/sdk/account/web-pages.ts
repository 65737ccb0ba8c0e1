import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { instantiate } from '../../platform/engine/prefab'
import { DESIGN, stage } from '../../platform/engine/stage'
import { UiBox } from '../../platform/ui/box'
import { UiComponent } from '../../platform/ui/component'
import { PAID_LINK } from '../core/sdk-defs'
import { sdkBundle } from './screen-mount'

export interface WebScene {
  url?: string
  onClose?(): void
  /** Called when the page opens the link that reports a finished payment. */
  paySuccessed?(): void
  /** When this signal is aborted, the page closes, and no callback is called. */
  signal?: AbortSignal
}

export interface WebBox {
  url?: string
  onAccept?(url: string): void
  onRefuse?(): void
}

/** The parts of the window that shows an agreement. They are scaled together to fit the screen. */
const BOX_PARTS = ['bg', 'WebView', 'Close', 'Accept', 'Refuse']

/** Milliseconds after which touches are allowed again, even if the page hasn't loaded. */
const LONGEST_WAIT = 10000

/**
 * Loads a page's prefab and blocks touches meanwhile, because a second tap would open the page twice or close the
 * screen below.
 */
async function loadUntouched(prefab: string) {
  const sheet = stage.root.addChild(new UiBox())
  sheet.setSize(stage.root.width, stage.root.height)
  const timer = clock.setTimeout(() => sheet.dispose(), LONGEST_WAIT)
  try {
    return await (await sdkBundle()).load(`prefab/${prefab}`, 'prefab')
  } finally {
    clock.clearTimeout(timer)
    sheet.dispose()
  }
}

/**
 * Shows a web page above everything else. `prefab` names the frame around the page, with its buttons. The returned
 * `end` closes the page and runs an action.
 */
async function openPage(prefab: string, url: string) {
  const page = instantiate(await loadUntouched(prefab)) as UiComponent
  const canvas = page.getChild<UiComponent>('Canvas')
  const view = canvas?.getChild('WebView')
  if (!canvas || !view) {
    page.dispose()
    throw new Error(`${prefab} has no web view`)
  }
  view.visual = { kind: 'web', url }
  page.setSize(stage.root.width, stage.root.height)
  page.addRelation(stage.root, 'width', 'height')
  stage.root.addChild(page)
  const end = (action?: () => void) => {
    page.dispose()
    guarded(prefab, () => action?.())
  }
  return { canvas, view, end }
}

/** Opens a web page on the whole screen. */
export async function openWebScene({ url = '', onClose, paySuccessed, signal }: WebScene): Promise<void> {
  const { canvas, view, end } = await openPage('WebScene', url)
  if (signal?.aborted) return end()
  signal?.addEventListener('abort', () => end())
  canvas.getChild('Close')?.onClick(() => end(onClose))
  view.on('navigate', (address: string) => {
    if (paySuccessed && address.startsWith(PAID_LINK)) end(paySuccessed)
  })
}

/** Opens an agreement that the player accepts or refuses. */
export async function openWebBox({ url = '', onAccept, onRefuse }: WebBox): Promise<void> {
  const { canvas, view, end } = await openPage('WebBox', url)
  const parts = BOX_PARTS.map((name) => canvas.getChild(name)).filter((part) => part !== null)
  const box = canvas.addChild(new UiComponent('ScaleContainer'))
  box.setSize(DESIGN.width, DESIGN.height)
  box.setPivot(0.5, 0.5)
  for (const part of parts) box.addChild(part)
  const scale = () => {
    box.setScale(Math.min(canvas.width / DESIGN.width, canvas.height / DESIGN.height, 1))
    box.center()
  }
  scale()
  canvas.on('resized', scale)
  const accept = box.getChild('Accept')
  if (accept) {
    // Enable the accept button only when the page has loaded: nobody can agree to what he can't read yet.
    accept.enabled = false
    view.on('loaded', () => {
      accept.enabled = true
    })
    accept.onClick(() => end(() => onAccept?.(url)))
  }
  for (const name of ['Close', 'Refuse']) box.getChild(name)?.onClick(() => end(onRefuse))
}
