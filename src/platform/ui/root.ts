import { STAGE_EVENT, stage } from '../engine/stage'
import { UiComponent } from './component'
import { UiObject } from './object'
import './factory'

/**
 * The parent of all screens. It covers the whole window, but its width and height are in pixels of the design
 * (`DESIGN`).
 */
export class UiRoot extends UiComponent {
  constructor() {
    super('UIRoot')
    this.fill()
    stage.on(STAGE_EVENT.design, this.fill, this)
  }

  private fill(): void {
    const { width, height } = stage.visibleSize
    this.setSize(width, height)
  }

  protected override onDisposed(): void {
    super.onDisposed()
    stage.offAll(this)
    if (UiObject.root === this) UiObject.root = null
  }
}

/** Null until `ensureUiRoot` has been called. */
export const uiRoot = (): UiRoot | null => UiObject.root as UiRoot | null

export function ensureUiRoot(): UiRoot {
  const root = uiRoot() ?? new UiRoot()
  if (!UiObject.root) {
    UiObject.root = root
    stage.root.addChild(root)
  }
  return root
}

/** Looks that all windows share. */
export const uiConfig = {
  /** The colour that darkens the screen behind a window. */
  modalColor: 'rgba(0,0,0,0.75)',
}
