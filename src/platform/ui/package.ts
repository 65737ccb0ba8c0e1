import type { Stretch } from '../base/geometry'
import type { BoxStyle, TextStyle } from '../engine/visual'

/**
 * A UI package is data: nothing in it that JSON could not hold. Items are addressed as
 * "ui://package/item", or by the ids that older references carry: "ui://" + package id + item id.
 */
export interface PackageDef {
  name: string
  /** Eight characters, when references by id exist. */
  id?: string
  items: Record<string, ItemDef>
  /** Item id to item name. */
  ids?: Record<string, string>
}

export type ItemDef = ComponentDef | PictureDef | LettersDef | FontDef | SoundDef

export interface PictureDef {
  type: 'picture'
  /** A drawing below `assets/`, as in "kit/art/rabbit.svg", or a data address. */
  src: string
  w: number
  h: number
}

/** A picture made of letters, for signs that are on screen by the dozen: a drawing takes the page milliseconds. */
export interface LettersDef {
  type: 'letters'
  text: string
  /** What is written instead where it stands larger than its own size. */
  large?: string
  style: TextStyle
  w: number
  h: number
}

/** A way to write that texts take by its address; it goes before what a text says itself. */
export interface FontDef {
  type: 'font'
  style: TextStyle
}

/** A sound is data too: notes for the synthesiser, or a text for its voice. */
export interface SoundDef {
  type: 'sound'
  notes?: SoundNote[]
  say?: string
  /** How high it is said; 1 is the device's own voice. */
  voice?: number
  /** Heard instead of the words on a device that can't say them. */
  unsaid?: SoundNote[]
  /** Music: loops of unequal length side by side, which take long to meet again. Seconds. */
  loops?: { notes: SoundNote[]; length: number }[]
}

export interface SoundNote {
  /** Seconds from the start. */
  at: number
  for: number
  /** Hertz; noise keeps the band around it. */
  pitch?: number
  wave?: 'sine' | 'string' | 'noise'
  /** Seconds in which it rises. */
  attack?: number
  /** 0 to 1. */
  volume?: number
  /** Pitch at the end of the note, for slides. */
  to?: number
}

export interface ComponentDef {
  type: 'component'
  w: number
  h: number
  /**
   * What it is built as. A button shows its state in the controller "button" (pages up, down, selected,
   * disabled) and has the children "title" and "icon". A progress sets the width of its child "bar", the
   * height of "bar_v" or the arc of "ring", and gives a "title" that is a template the variables value, min,
   * max and percent. A slider has a "grip" besides.
   */
  as?: 'button' | 'progress' | 'slider'
  /**
   * Catches touches on its empty area. Otherwise they fall through to what lies behind; boxes in it still
   * catch them. Buttons always do.
   */
  opaque?: boolean
  clip?: boolean
  pivot?: Pivot
  /** Name to page names; the first page is the one at the start. */
  controllers?: Record<string, string[]>
  children: ChildDef[]
  transitions?: Record<string, TransitionDef>
  button?: ButtonDef
  /** Free settings for the class that is bound to the component. */
  custom?: Record<string, unknown>
}

export interface ButtonDef {
  /** A check button changes `selected` by itself, a radio button only to selected. */
  mode?: 'plain' | 'check' | 'radio'
  /** The address of the sound of a press; "" for none. */
  sound?: string
  /** What assistive tools call a button that shows only a picture. */
  label?: string
}

export type Pivot = [x: number, y: number, asAnchor?: boolean]

/** What a controller's page can set on a child. */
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
  /** The page of a component's own controller "face": what lies on a card turns with it. */
  face?: string
}

/** How a child follows another: "left-right" keeps its left edge at the distance it has from the other's right one. */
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
  /** The name of a group, or of any other sibling, that this one shows, hides and moves with. */
  group?: string
  relations?: RelationDef[]
  /** Shown only on these pages: controller to page names. All must agree; a child's go by "child.controller". */
  pages?: Record<string, string[]>
  /** Values that pages set: controller to page to values. The child's own values hold on all others. */
  on?: Record<string, Record<string, PageValues>>
  /** Seconds in which numbers that pages set get there; at once by default. */
  glide?: number
}

export interface BoxDef extends ChildBase {
  kind: 'box'
  style: BoxStyle
}

export interface TextDef extends ChildBase {
  kind: 'text'
  /** May hold variables with their first values, as in "{cost=6}元", when `vars` is on. */
  text: string
  style?: TextStyle
  vars?: boolean
  /** Reads [color=#rrggbb], [b], [i], [u], [size=n], [url=x]. Off by default: names of players are plain text. */
  markup?: boolean
  /** Takes the place of every colour in its markup, whose writer doesn't know the ground that it stands on. */
  highlight?: string
  /** Which sides follow the text's own size; by default none when a size is given, both otherwise. */
  auto?: 'none' | 'height' | 'both'
  /** Is as wide as its words, but at least this and at most `w`: grounds and icons that are tied to it follow. */
  hug?: number
  /** The type size of Chinese characters, which are bold then: the "万" behind a large number. */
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
  /** The name of a sibling that shows only while the player writes here. */
  focus?: string
  /** Characters that may be typed, as a character class: "0-9". */
  restrict?: string
  keyboard?: 'text' | 'number' | 'tel'
}

/** Shows a picture, a component or an outside address, and can show another later. */
export interface LoaderDef extends ChildBase {
  kind: 'loader'
  url?: string
  fit?: 'fill' | 'contain' | 'cover' | 'none'
  /** What stays in sight of a component that covers a narrow place. */
  keep?: Stretch
  radius?: number | string
  /** Draws a line icon in this colour. */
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
  /** "ui://package/item"; or the definition itself, for what occurs once. */
  src: string | ComponentDef
  title?: string
  icon?: string
  selected?: boolean
  /** Pages to start on: controller to page name. */
  start?: Record<string, string>
  value?: number
  max?: number
  min?: number
  /** A press on the button turns this controller of the parent to the page. */
  turns?: { controller: string; page: string }
  custom?: Record<string, unknown>
}

export interface ListDef extends ChildBase {
  kind: 'list'
  /** What an item is built from when code asks for one without naming it. */
  item?: string | ComponentDef
  /** One column, one row, or rows (columns) that wrap; `paged` shows whole pages. */
  layout?: 'column' | 'row' | 'wrap' | 'wrapColumns' | 'paged'
  gap?: number | [column: number, line: number]
  align?: 'left' | 'center' | 'right'
  valign?: 'top' | 'middle' | 'bottom'
  scroll?: 'none' | 'horizontal' | 'vertical' | 'both'
  /** Builds only the items in sight. */
  virtual?: boolean
  select?: 'none' | 'single' | 'multiple'
  /** It is there to choose from, as tabs are: with fewer than two items it is hidden. */
  choice?: boolean
  /** Items that stand in the package. */
  items?: { name?: string; title?: string; icon?: string; src?: string; start?: Record<string, string> }[]
}

/** Has no looks; members name it in `group`. */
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

/** Everything that moves by itself, with a defined length. Seconds. */
export interface TransitionDef {
  steps: StepDef[]
  /** Plays whenever the component comes on stage. */
  auto?: boolean
  /** How often; -1 for ever. */
  times?: number
}

export interface StepDef {
  /** A child by name; the component itself when absent. */
  target?: string
  at?: number
  for?: number
  from?: StepValues
  to?: StepValues
  /** "quadOut" by default; what turns for ever wants "linear". */
  ease?: Ease
  /** How often the step is repeated beyond the first time; -1 for ever. */
  repeat?: number
  yoyo?: boolean
  /** The address of a sound that plays at the beginning. */
  sound?: string
  /** Another transition of the target that plays. */
  play?: string
}

export interface StepValues {
  x?: number
  y?: number
  /** Added to where the target stands when the transition begins. */
  dx?: number
  dy?: number
  scale?: number
  scaleX?: number
  scaleY?: number
  rotation?: number
  alpha?: number
  visible?: boolean
}
