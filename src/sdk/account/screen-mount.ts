import { loadBundle } from '../../platform/engine/assets'
import type { Node } from '../../platform/engine/node'
import { DESIGN, STAGE_EVENT, stage } from '../../platform/engine/stage'
import type { UiComponent } from '../../platform/ui/component'
import { addPackage, createObject } from '../../platform/ui/factory'
import { ensureUiRoot, uiRoot } from '../../platform/ui/root'

export { ensureUiRoot }

/** The `sortingOrder` of the SDK's screens, above all screens of the app. */
const SDK_ORDER = 100000
const PACKAGE = 'tovi'

const mounted = new WeakSet<Node>()
let loading: Promise<void> | null = null

/** The scale at which a component of the design's size fits the screen, and the position at which it is centred. */
function fitOf({ width, height }: Node) {
  const root = ensureUiRoot()
  const scale = Math.min(root.width / DESIGN.width, root.height / DESIGN.height)
  return { root, scale, x: (root.width - width * scale) / 2, y: (root.height - height * scale) / 2 }
}

/** Stretches children that fill the design's size, such as backgrounds, over the whole screen. */
export function adaptChildren(component: UiComponent): void {
  const { root, scale, x, y } = fitOf(component)
  for (const child of component.children) {
    // Allow one unit less than the design's size, because the sizes of children may be rounded.
    if (child.width >= DESIGN.width - 1) {
      child.width = root.width / scale
      child.x = -x / scale
    }
    if (child.height >= DESIGN.height - 1) {
      child.height = root.height / scale
      child.y = -y / scale
    }
  }
}

function place(component: UiComponent): void {
  const { scale, x, y } = fitOf(component)
  component.setScale(scale)
  component.setPosition(x, y)
  adaptChildren(component)
}

function refit(): void {
  for (const child of uiRoot()?.children ?? []) if (mounted.has(child)) place(child as UiComponent)
}

/**
 * Puts a component above everything else, unless it has a `sortingOrder` already, and keeps it fitted to the screen.
 */
export function mountAdapted(component: UiComponent): void {
  const root = ensureUiRoot()
  component.sortingOrder ||= SDK_ORDER
  root.addChild(component)
  mounted.add(component)
  place(component)
  // Every call of `mountAdapted` adds these listeners, but adding a listener again changes nothing.
  for (const event of [STAGE_EVENT.resize, STAGE_EVENT.design, STAGE_EVENT.orientation]) stage.on(event, refit)
}

export const sdkBundle = () => loadBundle(PACKAGE)

/** Loads the package once for all screens. After a failure the next call tries again. */
export function loadSdkPackage(): Promise<void> {
  loading ??= (async () => {
    addPackage(await (await sdkBundle()).load('fui/tovi', 'package'))
  })().catch((error) => {
    loading = null
    throw error
  })
  return loading
}

type ScreenClass<T extends UiComponent> = new () => T

export const createSdkObject = <T extends UiComponent>(url: string, type?: ScreenClass<T>): T =>
  createObject(PACKAGE, url.slice(url.lastIndexOf('/') + 1), type)

/** Creates a component of the SDK's package as an instance of `type`, sets it up and shows it. */
export async function createToviComp<T extends UiComponent>(
  url: string,
  type: ScreenClass<T>,
  setUp?: (component: T) => void,
): Promise<T> {
  await loadSdkPackage()
  const component = createSdkObject(url, type)
  setUp?.(component)
  // `setUp` may have closed the screen, because there was nothing to ask the player.
  if (!component.isDisposed) mountAdapted(component)
  return component
}
