import type { VideoDecoder } from './video'

/** How a box looks: a small set of style properties in the page's own words. Data, as JSON could hold it. */
export interface BoxStyle {
  /** A colour or gradients, topmost first. */
  fill?: string
  radius?: number | string
  /** Lines around the box, as in "2px solid #fff". */
  line?: string
  shadow?: string
  /** A picture stretched around the edge: source, slice, width. */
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
  /** Wrapped lines end with a clause where they can, and are about as long as each other. */
  balanced?: boolean
  /** Distance between lines beyond their natural height, between letters beyond their natural width. */
  leading?: number
  letterSpacing?: number
  shadow?: string
  stroke?: { width: number; color: string }
  font?: string
}

/** A stretch of text in one style; markup has been read by then. */
export interface TextRun {
  text: string
  color?: string
  size?: number
  bold?: boolean
  italic?: boolean
  underline?: boolean
  /** What a click on the run reports, for links. */
  link?: string
}

/**
 * What a node shows itself, beside its children. A visual is replaced, never changed, so that the
 * renderer sees by reference what to draw again.
 */
export type Visual =
  | { kind: 'box'; style: BoxStyle }
  /** `src` is an address that the host understands; `part` the share of the picture shown, 0 to 1. */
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
