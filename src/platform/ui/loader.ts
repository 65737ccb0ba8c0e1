import type { Visual } from '../engine/visual'
import type { UiComponent } from './component'
import { UiObject } from './object'
import type { ComponentDef, LoaderDef } from './package'
import { builder, findItem } from './packages'

type Fit = NonNullable<LoaderDef['fit']>

/** Shows a picture or a component by its address, and another one later. */
export class UiLoader extends UiObject {
  private address = ''
  private component: UiComponent | null = null
  private fitting: Fit = 'contain'
  private corners: number | string | undefined
  private tint = ''
  /** Without a size of its own it takes that of what it shows. */
  private natural = true
  private fittingSize = false

  setUp({ url = '', fit = 'contain', radius, color = '' }: LoaderDef): void {
    this.fitting = fit
    this.corners = radius
    this.tint = color
    this.url = url
  }

  /** "ui://package/item", or a web, file or data address; "" shows nothing. */
  get url(): string {
    return this.address
  }
  set url(value: string) {
    const url = value ?? ''
    // Its package may have come since.
    if (url === this.address && !this.isEmpty) return
    this.address = url
    const found = findItem(url)
    if (found?.item.type === 'component') this.showComponent(found.url)
    else if (found?.item.type === 'picture') this.showPicture(found.item.src, found.item.w, found.item.h)
    else if (url && !url.startsWith('ui://')) this.showPicture(url)
    else this.clear()
  }

  override get icon(): string {
    return this.url
  }
  override set icon(value: string) {
    this.url = value
  }

  /** The component that is shown; pictures have none. */
  get content(): UiComponent | null {
    return this.component
  }

  get isEmpty(): boolean {
    return !this.component && !this.visual
  }

  get fit(): Fit {
    return this.fitting
  }
  set fit(value: Fit) {
    this.fitting = value
    this.redraw()
  }
  get radius(): number | string | undefined {
    return this.corners
  }
  set radius(value: number | string | undefined) {
    this.corners = value
    this.redraw()
  }
  /** Draws a line icon in this colour. */
  override get color(): string {
    return this.tint
  }
  override set color(value: string) {
    this.tint = value
    this.redraw()
  }

  /** Shows a component that stands in no package, such as an animation from a bundle. */
  showComponent(source: string | ComponentDef): void {
    this.clear()
    if (typeof source !== 'string') this.address = ''
    this.component = builder.build(source)
    this.addChild(this.component)
    this.takeSize(this.component.width, this.component.height)
    this.placeContent()
  }

  private showPicture(src: string, width = 0, height = 0): void {
    this.clear()
    this.visual = this.draw(src)
    this.takeSize(width, height)
  }

  protected clear(): void {
    this.visual = null
    const { component } = this
    this.component = null
    component?.dispose()
  }

  private draw(src: string): Visual {
    return { kind: 'picture', src, fit: this.fitting, radius: this.corners, color: this.tint || undefined }
  }

  private redraw(): void {
    if (this.visual?.kind === 'picture') this.visual = this.draw(this.visual.src)
    this.placeContent()
  }

  private takeSize(width: number, height: number): void {
    if (!this.natural || !width) return
    this.fittingSize = true
    this.setSize(width, height)
    this.fittingSize = false
  }

  private placeContent(): void {
    const { component } = this
    if (!component?.width || !component.height || !this.width || !this.height || this.fitting === 'none') return
    let across = this.width / component.width
    let down = this.height / component.height
    if (this.fitting !== 'fill') across = down = Math[this.fitting === 'cover' ? 'max' : 'min'](across, down)
    component.setPivot(0, 0)
    component.setScale(across, down)
    component.setPosition((this.width - component.width * across) / 2, (this.height - component.height * down) / 2)
  }

  protected override onResized(oldWidth: number, oldHeight: number): void {
    if (!this.fittingSize) this.natural = false
    this.placeContent()
    super.onResized(oldWidth, oldHeight)
  }
}
