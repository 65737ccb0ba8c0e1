import type { VideoDecoder } from './video'

/** How a box looks. The values are written as in CSS. */
export interface BoxStyle {
  /** A colour or gradients, topmost first. */
  fill?: string
  radius?: number | string
  /** Lines around the box, as in "2px solid #fff". */
  line?: string
  shadow?: string
  /**
   * A picture that is stretched to the size of the box, except for its border. `slice`: the border's width in the
   * picture, in pixels. `width`: the border's width on the box.
   */
  edge?: { src: string; slice: number; width: number }
  /** A shape that cuts the box, as in "polygon(...)" or "inset(...)". */
  clip?: string
  blur?: number
}

export interface TextStyle {
  size?: number
  color?: string
  bold?: boolean
  italic?: boolean
  underline?: boolean
  align?: 'left' | 'center' | 'right'
  valign?: 'top' | 'middle' | 'bottom'
  /** How text that is too long behaves; by default it runs on in one line. */
  fit?: 'run' | 'wrap' | 'shrink' | 'ellipsis'
  /** Breaks lines only after clauses, where that is possible. */
  byClause?: boolean
  /** Pixels that are added between lines. */
  leading?: number
  /** Pixels that are added between letters. */
  letterSpacing?: number
  shadow?: string
  font?: string
}

/** A piece of text in one style, as `readMarkup` returns it. */
export interface TextRun {
  text: string
  color?: string
  size?: number
  bold?: boolean
  italic?: boolean
  underline?: boolean
  /** Makes the run a link: clicking it sends the node's event 'link' with this text. */
  link?: string
}

/**
 * What a node itself shows, behind its children. To change what it shows, assign a new object, because
 * the renderer compares references only.
 */
export type Visual =
  | { kind: 'box'; style: BoxStyle }
  /** `src` is a path or address as for `pictureUrl`. With `color` the picture is drawn in that one colour. */
  | {
      kind: 'picture'
      src: string
      fit: 'fill' | 'contain' | 'cover' | 'none'
      radius?: number | string
      color?: string
    }
  | { kind: 'text'; runs: TextRun[]; style: TextStyle }
  | {
      kind: 'input'
      text: string
      prompt: string
      style: TextStyle
      password: boolean
      multiline: boolean
      maxLength: number
      /** Which keyboard a phone shows. */
      keyboard: 'text' | 'number' | 'tel'
    }
  | { kind: 'web'; url: string }
  | { kind: 'video'; decoder: VideoDecoder }
