import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { instantiate } from '../../platform/engine/prefab'
import { DESIGN, stage } from '../../platform/engine/stage'
import { UiBox } from '../../platform/ui/box'
import { UiComponent } from '../../platform/ui/component'
import { sdkBundle } from './screen-mount'

export interface WebScene {
  url?: string
  onClose?(): void
  /** The page has gone to the link that tells of a finished payment. */
  paySuccessed?(): void
  /** Takes the page away without a word. */
  signal?: AbortSignal
}

export interface WebBox {
  url?: string
  /** With the address of the page. */
  onAccept?(url: string): void
  onRefuse?(): void
}

const PAID_LINK = 'qzgame://paySuccessed'

/** What the box is made of; all of it is scaled together. */
const BOX_PARTS = ['bg', 'WebView', 'Close', 'Accept', 'Refuse']

/** Milliseconds. A download that never ends must not lock the player out. */
const LONGEST_WAIT = 10000

/** Touches are held off meanwhile, or a second one would open it twice, or close the screen that waits for its answer. */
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

/** Shows a prefab with a page in it above everything else. `end` runs an action and takes it away again. */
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

/** A page on the whole screen. */
export async function openWebScene({ url = '', onClose, paySuccessed, signal }: WebScene): Promise<void> {
  const { canvas, view, end } = await openPage('WebScene', url)
  if (signal?.aborted) return end()
  signal?.addEventListener('abort', () => end())
  canvas.getChild('Close')?.onClick(() => end(onClose))
  view.on('navigate', (address: string) => {
    if (paySuccessed && address.startsWith(PAID_LINK)) end(paySuccessed)
  })
}

/** An agreement that the player accepts or refuses. */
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
    // Nobody can agree to what he can't read yet.
    accept.enabled = false
    view.on('loaded', () => {
      accept.enabled = true
    })
    accept.onClick(() => end(() => onAccept?.(url)))
  }
  for (const name of ['Close', 'Refuse']) box.getChild(name)?.onClick(() => end(onRefuse))
}
