import { centredX, type Size } from '../base/geometry'
import { pictureSize } from '../engine/pictures'
import type { Visual } from '../engine/visual'
import type { UiComponent } from './component'
import { TEXT_SIZE } from './measure'
import { UiObject } from './object'
import type { ComponentDef, LettersDef, LoaderDef } from './package'
import { builder, findItem } from './packages'

type Fit = NonNullable<LoaderDef['fit']>

/** Shows the picture or component at an address, which can change. */
export class UiLoader extends UiObject {
  private address = ''
  private component: UiComponent | null = null
  private drawn: string | LettersDef = ''
  private fitting: Fit = 'contain'
  private keep: LoaderDef['keep']
  private corners: number | string | undefined
  private tint = ''
  /**
   * Whether the loader is as large as the picture or component that it shows. False after the loader was given a size.
   */
  private natural = true
  private fittingSize = false

  setUp({ url = '', fit = 'contain', keep, radius, color = '' }: LoaderDef): void {
    this.fitting = fit
    this.keep = keep
    this.corners = radius
    this.tint = color
    this.url = url
  }

  /** "ui://package/item", a web address, the path of a file or a data URL; "" shows nothing. */
  get url(): string {
    return this.address
  }
  set url(value: string) {
    const url = value ?? ''
    // An address that showed nothing is looked up again, because its package may have been loaded since.
    if (url && url === this.address && !this.isEmpty) return
    this.address = url
    const found = findItem(url)
    const item = found?.item
    if (item?.type === 'component') this.showComponent(found!.url)
    else if (item?.type === 'picture') this.showPicture(item.src, item.w, item.h)
    else if (item?.type === 'letters') this.showPicture(item, item.w, item.h)
    else if (url && !url.startsWith('ui://')) this.showPicture(url)
    else this.clear()
  }

  override get icon(): string {
    return this.url
  }
  override set icon(value: string) {
    this.url = value
  }

  /** The component that the loader shows. Null if the loader shows a picture or nothing. */
  get content(): UiComponent | null {
    return this.component
  }

  get isEmpty(): boolean {
    return !this.component && !this.visual
  }

  /** The natural size of the picture or component; null if the loader shows nothing or the picture doesn't load. */
  async contentSize(): Promise<Size | null> {
    const item = this.component?.def ?? findItem(this.address)?.item
    if (item && 'w' in item) return { width: item.w, height: item.h }
    return this.isEmpty ? null : pictureSize(this.address)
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
  /** Draws the picture in this one colour, for icons made of lines. */
  override get color(): string {
    return this.tint
  }
  override set color(value: string) {
    this.tint = value
    this.redraw()
  }

  /**
   * Shows a component, given by its address or by its definition. Components that stand in no package, such as an
   * animation from a bundle, have only a definition.
   */
  showComponent(source: string | ComponentDef): void {
    this.clear()
    if (typeof source !== 'string') this.address = ''
    this.component = builder.build(source)
    this.addChild(this.component)
    this.takeSize(this.component.width, this.component.height)
    this.placeContent()
  }

  private showPicture(picture: string | LettersDef, width = 0, height = 0): void {
    this.clear()
    this.drawn = picture
    this.visual = this.draw()
    this.takeSize(width, height)
  }

  protected clear(): void {
    this.visual = null
    const { component } = this
    this.component = null
    component?.dispose()
  }

  private draw(): Visual {
    const { drawn, fitting: fit, corners: radius, tint } = this
    if (typeof drawn === 'string') return { kind: 'picture', src: drawn, fit, radius, color: tint || undefined }
    const { text, large = text, style, w, h } = drawn
    const share = Math.min((this.width || w) / w, (this.height || h) / h)
    const size = (style.size ?? TEXT_SIZE) * share
    const runs = [{ text: share > 1 ? large : text }]
    return { kind: 'text', runs, style: { ...style, size, color: tint || style.color } }
  }

  private redraw(): void {
    if (this.visual) this.visual = this.draw()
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
    const x = centredX(this.width, component.width, across, this.keep)
    component.setPosition(x, (this.height - component.height * down) / 2)
  }

  protected override onResized(oldWidth: number, oldHeight: number): void {
    if (!this.fittingSize) this.natural = false
    if (this.visual?.kind === 'text') this.redraw()
    else this.placeContent()
    super.onResized(oldWidth, oldHeight)
  }
}
