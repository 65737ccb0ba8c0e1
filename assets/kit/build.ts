import type { BoxStyle, TextStyle } from '../../src/platform/engine/visual'
import type {
  BoxDef,
  ChildDef,
  ComponentDef,
  GroupDef,
  ItemDef,
  ListDef,
  LoaderDef,
  PackageDef,
  PartDef,
  PictureDef,
  TextDef,
} from '../../src/platform/ui/package'
import { color, numerals, type } from './tokens'

/** What every child may have beside its looks: place, pages, relations and the like. */
export type Place = Omit<BoxDef, 'kind' | 'style'>

/**
 * The children of a component. They may be nested, because some parts of the kit are several children. Empty values are
 * skipped, so that a condition can leave a child out.
 */
export type Children = ChildDef | readonly Children[] | false | '' | null | undefined

export const flat = (children: Children): ChildDef[] =>
  Array.isArray(children) ? children.flatMap(flat) : children ? [children as ChildDef] : []

export const uiPackage = (
  name: string,
  items: Record<string, ItemDef>,
  more: Pick<PackageDef, 'id' | 'ids'> = {},
): PackageDef => ({ name, items, ...more })

export type ComponentOptions = Partial<Omit<ComponentDef, 'type' | 'w' | 'h' | 'children'>> & { children?: Children }

export const component = (w: number, h: number, { children, ...rest }: ComponentOptions = {}): ComponentDef => ({
  type: 'component',
  w,
  h,
  ...rest,
  children: flat(children),
})

/** What `part` can set on a component besides its name and definition: place, pages, relations and the like. */
export type PartOptions = Omit<PartDef, 'kind' | 'name' | 'src'>

/** A component as a child. `src` is its definition, or its place in a package: "ui://package/item". */
export const part = (name: string, src: string | ComponentDef, more: PartOptions = {}): PartDef => ({
  kind: 'component',
  name,
  src,
  ...more,
})

const boxKeys = ['fill', 'radius', 'line', 'shadow', 'edge', 'clip', 'blur'] as const
const textKeys = [
  'size',
  'color',
  'bold',
  'italic',
  'underline',
  'align',
  'valign',
  'fit',
  'byClause',
  'leading',
  'letterSpacing',
  'shadow',
  'font',
] as const

/** A surface: `box({ ...look.panel, x, y, w, h })`. Without a name it is decoration and lets touches through. */
export function box(options: Place & BoxStyle): BoxDef {
  const [style, place] = split(options, boxKeys)
  return { kind: 'box', style, ...(place.name ? {} : { touchable: false }), ...place }
}

export type TextOptions = Place &
  TextStyle &
  Pick<TextDef, 'vars' | 'markup' | 'highlight' | 'auto' | 'hug' | 'unit'> & {
    text?: string
    /** Whether the text may have several lines. */
    wrap?: boolean
  }

const ANCHORS = { left: 0, center: 0.5, right: 1 }

/** A text that code can set. It shrinks into the width that it is given, and stands in the middle of its height. */
export function text(name: string, { text: words = '', wrap, ...options }: TextOptions = {}): TextDef {
  const [style, place] = split(options, textKeys)
  style.size ??= type.body
  if (place.w !== undefined) style.fit ??= 'shrink'
  if (place.hug !== undefined) {
    const anchor = ANCHORS[style.align ?? 'left']
    place.pivot = [anchor, 0, true]
    place.x = (place.x ?? 0) + anchor * (place.w ?? 0)
  }
  if (place.h !== undefined) {
    style.valign ??= 'middle'
    place.w ??= widthOf(words, style.size)
  }
  if (wrap) style.fit = 'wrap'
  return { kind: 'text', ...(name ? { name } : {}), text: words, style, ...place }
}

/** Options for a text with markup on a dark background. All words to which the markup gives a colour become gold. */
export const markedUp = { markup: true, highlight: color.won } satisfies TextOptions

/** A text that code doesn't change. */
export const label = (words: string, options: TextOptions = {}): TextDef => text('', { text: words, ...options })

/** A number in the game's own numerals, which are `high` pixels high. */
export const number = (name: string, { high, ...options }: TextOptions & { high: number }): TextDef =>
  text(name, { size: Math.round((high / 0.75) * 10) / 10, font: numerals, ...options })

/** A large number with its smaller unit: "12万". */
export const amount = (name: string, options: TextOptions & { high: number }): TextDef =>
  number(name, {
    unit: Math.round(Math.max(Math.min(options.high * 0.84, 28), options.high * 0.62)),
    align: 'center',
    h: Math.round(options.high * 1.5),
    ...options,
  })

export type PictureOptions = Omit<LoaderDef, 'kind' | 'url'>

/** A picture that code doesn't change: "kit/art/rabbit.svg", or "ui://package/item". */
export const picture = (url: string, options: PictureOptions = {}): LoaderDef => ({
  kind: 'loader',
  url,
  touchable: false,
  ...options,
})

/** A place where code puts a picture or a component. */
export const loader = (name: string, options: Omit<LoaderDef, 'kind' | 'name'> = {}): LoaderDef => ({
  kind: 'loader',
  name,
  ...options,
})

/** A drawing as an item of a package. */
export const drawing = (src: string, w: number, h: number): PictureDef => ({ type: 'picture', src, w, h })

export const list = (name: string, options: Omit<ListDef, 'kind' | 'name'>): ListDef => ({
  kind: 'list',
  name,
  ...options,
})

export const group = (name: string, options: Omit<GroupDef, 'kind' | 'name'> = {}): GroupDef => ({
  kind: 'group',
  name,
  ...options,
})

/** Relations of a child that follows the size of its parent. */
export const stretched = [{ sides: ['width', 'height'] }] satisfies BoxDef['relations']

type Follower = Pick<Place, 'group' | 'relations'>

/**
 * For a child around a sibling, such as the background of a text: it keeps its margins, and moves and hides with the
 * sibling.
 */
export const around = (name: string): Follower => ({
  group: name,
  relations: [{ to: name, sides: ['left-left', 'right-right', 'top-top', 'bottom-bottom'] }],
})

/** For a child beside a sibling: it keeps its distance from that side, and moves and hides with the sibling. */
export const beside = (name: string, side: 'left' | 'right' = 'left'): Follower => ({
  group: name,
  relations: [{ to: name, sides: [`left-${side}`, 'middle-middle'] }],
})

/** What `placed` gives to several children at once. */
export type Spot = Pick<Place, 'x' | 'y' | 'pages' | 'group' | 'relations'>

/** Moves several children as one and gives them pages, a group or relations, without a component around them. */
export const placed = ({ x = 0, y = 0, pages, group, relations }: Spot, children: Children): ChildDef[] =>
  flat(children).map((child) => {
    const moved = <T extends { x?: number; y?: number }>(it: T): T => ({
      ...it,
      ...(it.x !== undefined && { x: it.x + x }),
      ...(it.y !== undefined && { y: it.y + y }),
    })
    const follows = child.group || child.relations?.some((relation) => relation.to)
    return {
      ...moved({ x: 0, y: 0, ...child }),
      ...(child.on && { on: mapValues(child.on, (values) => mapValues(values, moved)) }),
      ...(pages && { pages: { ...pages, ...child.pages } }),
      // A child that already follows a sibling would move twice.
      ...(group && !child.group && { group }),
      ...(relations && !follows && { relations: [...(child.relations ?? []), ...relations] }),
    }
  })

const mapValues = <T>(record: Record<string, T>, map: (value: T) => T) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, map(value)]))

/**
 * Splits a record into the given keys and the rest. Keys without a value are left out, so that packages stay plain
 * data.
 */
function split<T extends object, K extends keyof T>(all: T, keys: readonly K[]): [Pick<T, K>, Omit<T, K>] {
  const taken: Partial<T> = {}
  const rest: Partial<T> = {}
  for (const key in all) if (all[key] !== undefined) (keys.includes(key as never) ? taken : rest)[key] = all[key]
  return [taken as Pick<T, K>, rest as Omit<T, K>]
}

/** Estimates how wide a text is in one line, because packages are also built without a browser to measure it. */
export function widthOf(words: string, size: number): number {
  let units = 0
  for (const char of words)
    units += /[\u2e80-\u{10ffff}‘’“”…]/u.test(char) ? 1 : /[il.,:;|!' ]/.test(char) ? 0.28 : 0.56
  return Math.round(units * size)
}
