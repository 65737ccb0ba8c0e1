import type { VisiblePart } from '../base/geometry'
import type { BoxStyle, TextStyle } from '../engine/visual'

/**
 * A UI package is plain data that could be written as JSON. Items are addressed as "ui://package/item", or in an older
 * form by ids: "ui://" + package id + item id.
 */
export interface PackageDef {
  name: string
  /** The package's id, eight characters long. Only packages that are addressed by ids need an id. */
  id?: string
  items: Record<string, ItemDef>
  /** The names of the items by their ids. */
  ids?: Record<string, string>
}

export type ItemDef = ComponentDef | PictureDef | LettersDef | FontDef | SoundDef

export interface PictureDef {
  type: 'picture'
  /** A drawing below `assets/`, as in "kit/art/rabbit.svg", or a data URL. */
  src: string
  w: number
  h: number
}

/**
 * A picture made of letters. The page shows letters faster than a drawing, which matters when dozens of such pictures
 * appear at once.
 */
export interface LettersDef {
  type: 'letters'
  text: string
  /** Replaces `text` where the picture is shown larger than `w` and `h`. */
  large?: string
  style: TextStyle
  w: number
  h: number
}

/**
 * A text style that a package offers as a font. Texts use this style if their `font` is the address of this item.
 * Values that this style sets replace the same values in the text's own style.
 */
export interface FontDef {
  type: 'font'
  style: TextStyle
}

/** A sound as data: notes for the synthesiser, or a text that the device says. */
export interface SoundDef {
  type: 'sound'
  notes?: SoundNote[]
  say?: string
  /** The pitch of the voice that says the text; 1 is the device's usual pitch. */
  voice?: number
  /** If this text must wait until another one has been said, no later text takes its place. */
  keepsPlace?: boolean
  /** Played in place of the text if the device has no voice for it, or if nobody has heard this voice yet. */
  unsaid?: SoundNote[]
  /**
   * Music: loops that play at the same time. Their lengths, in seconds, differ, so that the music as a whole seldom
   * repeats itself.
   */
  loops?: { notes: SoundNote[]; length: number }[]
}

export interface SoundNote {
  /** Seconds from the start of the sound to the start of the note. */
  at: number
  /** Seconds that the note lasts. */
  for: number
  /** Hertz. For 'noise' the middle of the frequencies that are heard. */
  pitch?: number
  wave?: 'sine' | 'string' | 'noise'
  /** Seconds until the note has reached its volume. */
  attack?: number
  /** 0 to 1. */
  volume?: number
  /** The pitch at the end of the note, if the pitch rises or falls. */
  to?: number
}

export interface ComponentDef {
  type: 'component'
  w: number
  h: number
  /**
   * The kind of component:
   * - A button shows its state in the controller "button" (pages up, down, selected, disabled) and has the children
   *   "title" and "icon".
   * - A progress bar shows its value as the width of its child "bar", the height of "bar_v" or the arc of "ring". The
   *   text of its child "title" may contain the variables value, min, max and percent.
   * - A slider is a progress bar with a child "grip", which the player drags.
   */
  as?: 'button' | 'progress' | 'slider'
  /**
   * Whether the component's empty area catches touches. Otherwise touches there reach what lies behind the component.
   * Buttons always catch touches, and so do boxes inside a component.
   */
  opaque?: boolean
  clip?: boolean
  pivot?: Pivot
  /**
   * The controllers, each with the names of its pages. A page is one of the looks between which the component can
   * change. The first page is shown at the start.
   */
  controllers?: Record<string, string[]>
  children: ChildDef[]
  transitions?: Record<string, TransitionDef>
  button?: ButtonDef
  /** Settings that only the component's own class reads. */
  custom?: Record<string, unknown>
}

export interface ButtonDef {
  /** A press on a check button turns `selected` on or off, a press on a radio button only on. */
  mode?: 'plain' | 'check' | 'radio'
  /** The address of the sound of a press; "" for none. */
  sound?: string
  /** What assistive tools call a button that shows only a picture. */
  label?: string
}

export type Pivot = [x: number, y: number, asAnchor?: boolean]

/** The properties of a child that can differ from page to page of a controller. */
export interface PageValues {
  x?: number
  y?: number
  w?: number
  h?: number
  alpha?: number
  scale?: number
  rotation?: number
  grayed?: boolean
  touchable?: boolean
  text?: string
  color?: string
  size?: number
  url?: string
  style?: BoxStyle | TextStyle
  /** The child's colour scheme, 'ivory' or 'felt': the name of a page of the child's own controller "face". */
  face?: string
}

/**
 * How a child follows a target. With "left-right", the child's left edge keeps its distance from the target's right
 * edge.
 */
export type RelationSide =
  | 'left-left'
  | 'left-center'
  | 'left-right'
  | 'center-center'
  | 'right-left'
  | 'right-center'
  | 'right-right'
  | 'top-top'
  | 'top-middle'
  | 'top-bottom'
  | 'middle-middle'
  | 'bottom-top'
  | 'bottom-middle'
  | 'bottom-bottom'
  | 'width'
  | 'height'

export interface RelationDef {
  /** A sibling's name; the parent when absent. */
  to?: string
  sides: RelationSide[]
}

interface ChildBase {
  name?: string
  x?: number
  y?: number
  w?: number
  h?: number
  alpha?: number
  scale?: number | [x: number, y: number]
  rotation?: number
  pivot?: Pivot
  visible?: boolean
  touchable?: boolean
  grayed?: boolean
  /** The name of a sibling, usually a group. This child moves, appears and is hidden together with the sibling. */
  group?: string
  relations?: RelationDef[]
  /**
   * The child is visible only while each of these controllers shows one of the pages listed for it. "child.controller"
   * names the controller of another child.
   */
  pages?: Record<string, string[]>
  /**
   * The values that the child has while a controller shows a page: `on[controller][page]`. On all other pages it has
   * its own values.
   */
  on?: Record<string, Record<string, PageValues>>
  /** Seconds in which numbers from `on` change to their new values. By default they change at once. */
  glide?: number
}

export interface BoxDef extends ChildBase {
  kind: 'box'
  style: BoxStyle
}

export interface TextDef extends ChildBase {
  kind: 'text'
  /** The text. If `vars` is on, the text may contain variables with their first values, as in "{cost=6}元". */
  text: string
  style?: TextStyle
  vars?: boolean
  /**
   * Whether markup in the text is read: [color=#rrggbb], [b], [i], [u], [size=n] and [url=x]. Off by default, because a
   * player's name in the text could contain markup.
   */
  markup?: boolean
  /** Replaces all colours in the text's markup, which may have been chosen for another background. */
  highlight?: string
  /**
   * Whether the object takes the size of its text: its width and height, only its height, or neither. By default 'both'
   * if `w` is missing, 'height' if only `h` is missing, else 'none'.
   */
  auto?: 'none' | 'height' | 'both'
  /**
   * Makes the text's object as wide as its words, but at least `hug` and at most `w` pixels. Objects that are tied to
   * the text by relations move when the text's width changes.
   */
  hug?: number
  /** Makes Chinese characters bold and gives them this type size, as for the "万" behind a large number. */
  unit?: number
}

export interface InputDef extends ChildBase {
  kind: 'input'
  text?: string
  prompt?: string
  style?: TextStyle
  password?: boolean
  multiline?: boolean
  maxLength?: number
  /** The name of a sibling that is visible only while this field has the focus. */
  focus?: string
  /** Characters that may be typed, as a character class: "0-9". */
  restrict?: string
  keyboard?: 'text' | 'number' | 'tel'
}

/** Shows the picture or component at an address, which code can change later. */
export interface LoaderDef extends ChildBase {
  kind: 'loader'
  url?: string
  fit?: 'fill' | 'contain' | 'cover' | 'none'
  /** The part of a component that stays in sight when the component is wider than its place. */
  keep?: VisiblePart
  radius?: number | string
  /** Draws the picture in this one colour, for icons made of lines. */
  color?: string
}

/** Shows a skeletal animation: a component whose transitions are the named animations. */
export interface SkeletonDef extends ChildBase {
  kind: 'skeleton'
  url?: string
  animation?: string
  loop?: boolean
}

export interface PartDef extends ChildBase {
  kind: 'component'
  /** "ui://package/item", or the definition itself for a component that is used only once. */
  src: string | ComponentDef
  title?: string
  icon?: string
  selected?: boolean
  /** The page that each controller shows at the start. */
  start?: Record<string, string>
  value?: number
  max?: number
  min?: number
  /** A press on the button selects this page of one of the parent's controllers. */
  turns?: { controller: string; page: string }
  custom?: Record<string, unknown>
}

export interface ListDef extends ChildBase {
  kind: 'list'
  /** The component from which items are built, unless code names another. */
  item?: string | ComponentDef
  /**
   * 'column' and 'row' put all items into a single column or row. 'wrap' begins a new row when a row is full, and
   * 'wrapColumns' a new column when a column is full. 'paged' shows whole pages.
   */
  layout?: 'column' | 'row' | 'wrap' | 'wrapColumns' | 'paged'
  gap?: number | [column: number, line: number]
  align?: 'left' | 'center' | 'right'
  valign?: 'top' | 'middle' | 'bottom'
  scroll?: 'none' | 'horizontal' | 'vertical' | 'both'
  /** Builds only the items in sight. */
  virtual?: boolean
  select?: 'none' | 'single' | 'multiple'
  /** Hides the list while it has fewer than two items. For lists from which the player chooses, such as tabs. */
  choice?: boolean
  /** The items that the list has at the start. */
  items?: { name?: string; title?: string; icon?: string; src?: string; start?: Record<string, string> }[]
}

/**
 * An invisible object that joins siblings. Siblings whose `group` is this object's name move, appear and are hidden
 * with it.
 */
export interface GroupDef extends ChildBase {
  kind: 'group'
  name: string
}

export type ChildDef = BoxDef | TextDef | InputDef | LoaderDef | SkeletonDef | PartDef | ListDef | GroupDef

export type Ease =
  | 'linear'
  | 'sineIn'
  | 'sineOut'
  | 'sineInOut'
  | 'quadIn'
  | 'quadOut'
  | 'quadInOut'
  | 'cubicIn'
  | 'cubicOut'
  | 'cubicInOut'
  | 'quartIn'
  | 'quartOut'
  | 'quartInOut'
  | 'expoIn'
  | 'expoOut'
  | 'expoInOut'
  | 'backIn'
  | 'backOut'
  | 'backInOut'
  | 'elasticOut'
  | 'bounceOut'

/** An animation of a component and its children. All times are in seconds. */
export interface TransitionDef {
  steps: StepDef[]
  /** Whether the transition plays by itself whenever the component is added to the scene. */
  auto?: boolean
  /** How often the transition plays; -1 for ever. */
  times?: number
}

export interface StepDef {
  /** The name of the child that the step changes; the component itself when absent. */
  target?: string
  at?: number
  for?: number
  from?: StepValues
  to?: StepValues
  /**
   * "quadOut" by default. Something that turns for ever needs "linear", because with other curves its speed would
   * change.
   */
  ease?: Ease
  /** How often the step is repeated beyond the first time; -1 for ever. */
  repeat?: number
  yoyo?: boolean
  /** The address of a sound that plays at the beginning. */
  sound?: string
  /** The name of another transition of the target, which this step plays. */
  play?: string
}

export interface StepValues {
  x?: number
  y?: number
  /** Pixels from the place where the target stands when the transition begins. */
  dx?: number
  dy?: number
  scale?: number
  scaleX?: number
  scaleY?: number
  rotation?: number
  alpha?: number
  visible?: boolean
}
