import { pictureUrl } from '../engine/assets'
import type { BoxStyle, TextStyle, Visual } from '../engine/visual'
import { lineHeight, TEXT_SIZE } from '../ui/measure'

/** Style properties of an element, named as in `element.style`. */
export type Styles = Record<string, string>

const pixels = (value: number | string | undefined) => (typeof value === 'number' ? `${value}px` : (value ?? ''))

/** The address by which the page loads a picture; "" if there is none. */
export const addressOf = (src: string): string => src && pictureUrl(src)

const address = (src: string) => {
  const url = addressOf(src)
  return url && `url(${JSON.stringify(url)})`
}

/** Lines of a shadow that could become thinner than a pixel of the device. Some browsers draw no such line. */
const THIN = / (1(?:\.\d+)?px)/g

export function boxStyles({ fill, radius, line, shadow, edge, clip, blur }: BoxStyle): Styles {
  const styles: Styles = {}
  if (fill) styles.background = fill
  if (radius) styles.borderRadius = pixels(radius)
  if (line) styles.border = line
  if (shadow) styles.boxShadow = shadow.replace(THIN, ' max($1, var(--pixel))')
  if (edge) {
    // Firefox cuts the picture in wrong places if the element or one around it has a `zoom`.
    styles.zoom = 'calc(1 / var(--zoom))'
    styles.border = `calc(${edge.width}px * var(--zoom)) solid transparent`
    styles.borderImage = `${address(edge.src)} ${edge.slice} fill stretch`
  }
  if (clip) styles.clipPath = clip
  if (blur) styles.filter = `blur(${blur}px)`
  return styles
}

/** An SVG fills a box of another shape only if the SVG says `preserveAspectRatio="none"`. */
const SIZES = { fill: '100% 100%', contain: 'contain', cover: 'cover', none: 'auto' }

export function pictureStyles({ src, fit, radius, color }: Extract<Visual, { kind: 'picture' }>): Styles {
  const picture = address(src)
  const styles: Styles = {}
  if (!picture) return styles
  const placed = `${picture} center / ${SIZES[fit]} no-repeat`
  if (color) Object.assign(styles, { background: color, webkitMask: placed })
  else styles.background = placed
  if (radius) styles.borderRadius = pixels(radius)
  return styles
}

export const FONT =
  '"PingFang SC", "HarmonyOS Sans SC", "MiSans", "Microsoft YaHei", "Noto Sans CJK SC", "Noto Sans SC", "Source Han Sans SC", sans-serif'

/** The styles of the letters, for texts and for fields. */
export function letterStyles(style: TextStyle): Styles {
  const styles: Styles = { fontSize: `${style.size ?? TEXT_SIZE}px` }
  if (style.color) styles.color = style.color
  if (style.bold) styles.fontWeight = '700'
  if (style.italic) styles.fontStyle = 'italic'
  if (style.underline) styles.textDecoration = 'underline'
  if (style.letterSpacing) styles.letterSpacing = `${style.letterSpacing}px`
  if (style.shadow) styles.textShadow = style.shadow
  if (style.font) styles.fontFamily = `${style.font}, ${FONT}`
  return styles
}

const ACROSS = { left: 'flex-start', center: 'center', right: 'flex-end' }
const DOWN = { top: 'flex-start', middle: 'center', bottom: 'flex-end' }

/** The styles of the letters and of their place in the element. */
export function textStyles(style: TextStyle): Styles {
  const { align = 'left', valign = 'top', fit = 'run' } = style
  const styles = letterStyles(style)
  styles.lineHeight = `${lineHeight(style)}px`
  if (align !== 'left') styles.textAlign = align
  styles.display = 'flex'
  if (fit === 'ellipsis') {
    styles.flexDirection = 'column'
    styles.justifyContent = DOWN[valign]
    styles.overflowX = 'clip'
    styles.textOverflow = 'ellipsis'
    return styles
  }
  styles.justifyContent = ACROSS[align]
  styles.alignItems = DOWN[valign]
  if (fit === 'wrap') {
    styles.whiteSpace = 'pre-wrap'
    styles.overflowWrap = 'anywhere'
    if (style.byClause) styles.wordBreak = 'keep-all'
  }
  return styles
}

/** Unlike texts, fields need no vertical alignment, because browsers centre the line of a field by themselves. */
export function fieldStyles(style: TextStyle): Styles {
  const styles = letterStyles(style)
  if (style.align) styles.textAlign = style.align
  if (style.leading) styles.lineHeight = `${lineHeight(style)}px`
  return styles
}

/** Changes an element's styles from `before` to `next`, and writes only those that differ. */
export function restyle(element: HTMLElement, before: Styles, next: Styles): void {
  const style = element.style as unknown as Styles
  for (const name in before) if (next[name] === undefined) style[name] = ''
  for (const name in next) if (next[name] !== before[name]) style[name] = next[name]!
}
