/*
 * Turns component definitions into trees of live objects. The exported create and build functions
 * lead to `createComponent`, which makes the object, fills it with `build` and then, for a child
 * of another component, applies the values from the parent's definition. Children that are
 * components go through the same function again, so the tree is constructed from the outside in
 * and completed from the inside out. The other kinds of children come from `MAKERS`. Importing
 * this module also registers its builders with the packages and the prefabs.
 */
import type { Node } from '../engine/node'
import { usePrefabBuilder } from '../engine/prefab'
import { UiBox } from './box'
import { UiButton } from './button'
import { UiComponent } from './component'
import { UiController } from './controller'
import { UiGroup } from './group'
import { UiInput } from './input-field'
import { UiList } from './list'
import { UiLoader } from './loader'
import type { UiObject } from './object'
import type { ChildDef, ComponentDef, PartDef } from './package'
import { boundClass, builder, type ComponentClass, findItem, findPackage, itemUrl } from './packages'
import { PageLinks } from './page-links'
import { UiProgress } from './progress'
import { UiSkeleton } from './skeleton'
import { UiSlider } from './slider'
import { UiText } from './text'

export {
  addPackage,
  bindClass,
  boundClass,
  findItem,
  findPackage,
  itemUrl,
  removePackage,
  unbindClass,
  urlExists,
} from './packages'

/**
 * Builds a component of a loaded package as an object of the class `type`. By default this is the class that
 * `bindClass` has set for the component's address.
 */
export function createObject<T extends UiComponent = UiComponent>(
  pack: string,
  name: string,
  type?: ComponentClass<T>,
): T {
  if (!findPackage(pack)) throw new Error(`UI package "${pack}" is not loaded`)
  return createFromUrl(itemUrl(pack, name), type)
}

export function createFromUrl<T extends UiComponent = UiComponent>(url: string, type?: ComponentClass<T>): T {
  return createComponent(url, type) as T
}

/** Builds a component from its definition, without a package. */
export function buildComponent<T extends UiComponent = UiComponent>(def: ComponentDef, type?: ComponentClass<T>): T {
  return createComponent(def, type) as T
}

const KINDS = { button: UiButton, progress: UiProgress, slider: UiSlider }

/**
 * The class passed by the caller wins over the bound class, and the bound class over the
 * definition's `as`. `part` is the entry in the parent's list of children; without it the
 * component keeps the size and values of its own definition.
 */
function createComponent(source: string | ComponentDef, type?: ComponentClass, part?: PartDef): UiComponent {
  let def: ComponentDef
  let bound: ComponentClass | null = null
  if (typeof source === 'string') {
    const found = findItem(source)
    if (found?.item.type !== 'component') throw new Error(`No UI component "${source}"`)
    def = found.item
    // A class bound to the address that `findItem` returns goes before one bound to the address as
    // written. A definition passed directly has no address, so no bound class applies to it.
    bound = boundClass(found.url) ?? boundClass(source)
  } else def = source
  // Create the component before its children. The constructor of a screen takes the options with which the screen was
  // opened. If a child were created first, the child's constructor would take these options.
  const component = new (type ?? bound ?? (def.as ? KINDS[def.as] : UiComponent))()
  // The children are built at the definition's own size, and `place` resizes the component
  // afterwards. A component of 100x80 that is placed with a width of 120 is still 100x80 in
  // `built`, but 120x80 in `constructed`.
  build(component, def)
  if (part) {
    place(component, part)
    setUpPart(component, part)
  }
  if (component instanceof UiButton) component.describe()
  component.constructed()
  return component
}

builder.build = createComponent
usePrefabBuilder(buildComponent)

function build(component: UiComponent, def: ComponentDef): void {
  component.def = def
  component.setSize(def.w, def.h)
  if (def.pivot) component.setPivot(...def.pivot)
  if (def.clip) component.clipped = true
  // A definition can make the object opaque, but false doesn't undo what the constructor has set.
  if (def.opaque !== undefined) component.opaque ||= def.opaque
  if (def.custom) component.custom = def.custom
  if (component instanceof UiButton && def.button) {
    component.mode = def.button.mode ?? 'plain'
    component.sound = def.button.sound
    component.label = def.button.label
  }
  // The controllers must exist before `tie` runs, because it looks them up by name. Each starts on
  // its page 0.
  for (const name in def.controllers)
    component.controllers.push(new UiController(name, def.controllers[name]!, component))
  // All siblings are created before any of them is connected, because a group or a relation may
  // name one that comes later in the list. `children` keeps the order of `def.children`, and the
  // loops below pair the two by index.
  const children = def.children.map((child) => component.addChild(createChild(child)))
  for (const [index, { group }] of def.children.entries()) if (group) children[index]!.group = component.getChild(group)
  for (const [index, child] of children.entries()) tie(component, child, def.children[index]!)
  // Fits the texts' widths last, because only objects that are already tied to a text move when its width changes.
  for (const [index, child] of children.entries()) {
    const drawn = def.children[index]!
    if (child instanceof UiText && drawn.kind === 'text' && drawn.hug !== undefined) child.hug(drawn.hug)
  }
  component.built()
}

/** Connects a child with its siblings, its parent and the parent's controllers. */
function tie(component: UiComponent, child: UiObject, def: ChildDef): void {
  for (const { to, sides } of def.relations ?? []) {
    const target: Node | null = to === undefined ? component : component.getChild(to)
    if (target) child.addRelation(target, ...sides)
  }
  // `follow` applies the current page at once, so `place` must already have set the child's
  // ordinary values.
  if (def.pages || def.on) component.follow(new PageLinks(component, child, def))
  if (def.kind === 'component' && def.turns && child instanceof UiButton) {
    const controller = component.getController(def.turns.controller)
    if (controller) child.standFor(controller, def.turns.page)
  }
}

function setUpPart(component: UiComponent, part: PartDef): void {
  // Merges into a new object, because `custom` can be the definition's own object, which other
  // components built from it share.
  if (part.custom) component.custom = { ...component.custom, ...part.custom }
  if (part.title !== undefined) component.title = part.title
  if (part.icon !== undefined) component.icon = part.icon
  for (const name in part.start) component.setPage(name, part.start[name]!)
  if (component instanceof UiButton && part.selected) component.selected = true
  if (component instanceof UiProgress) {
    component.min = part.min ?? component.min
    component.max = part.max ?? component.max
    component.value = part.value ?? component.value
  }
}

function createChild(def: ChildDef): UiObject {
  if (def.kind === 'component') return createComponent(def.src, undefined, def)
  const make = MAKERS[def.kind] as (def: ChildDef) => UiObject
  return make(def)
}

function place<T extends UiObject>(object: T, def: ChildDef): T {
  if (def.name) object.name = def.name
  // A missing width or height keeps the present one, so a component placed with only a width keeps
  // the height from its own definition.
  if (def.w !== undefined || def.h !== undefined) object.setSize(def.w ?? object.width, def.h ?? object.height)
  if (def.pivot) object.setPivot(...def.pivot)
  if (def.x || def.y) object.setPosition(def.x ?? 0, def.y ?? 0)
  if (typeof def.scale === 'number') object.setScale(def.scale)
  else if (def.scale) object.setScale(...def.scale)
  if (def.alpha !== undefined) object.alpha = def.alpha
  if (def.rotation) object.rotation = def.rotation
  if (def.visible === false) object.visible = false
  if (def.touchable === false) object.touchable = false
  if (def.grayed) object.grayed = true
  return object
}

/**
 * Requires one maker for each kind of child except components, and gives each maker the definition
 * type of its own kind.
 */
type Makers = { [K in Exclude<ChildDef['kind'], 'component'>]: (def: Extract<ChildDef, { kind: K }>) => UiObject }

const MAKERS: Makers = {
  box: (def) => place(new UiBox(def.style), def),
  text(def) {
    const text = place(new UiText(), def)
    // Without `auto`, the given sizes decide: no width gives 'both', a width without a height
    // gives 'height', and a width with a height gives 'none'.
    const auto = def.auto ?? (def.w === undefined ? 'both' : def.h === undefined ? 'height' : 'none')
    text.unitSize = def.unit
    text.highlight = def.highlight
    text.setUp(def.text, def.style, auto, def.markup, def.vars)
    return text
  },
  input(def) {
    const input = place(new UiInput(), def)
    input.setUp(def)
    return input
  },
  loader(def) {
    const loader = place(new UiLoader(), def)
    loader.setUp(def)
    return loader
  },
  skeleton(def) {
    const skeleton = place(new UiSkeleton(), def)
    if (def.url) skeleton.url = def.url
    if (def.animation) skeleton.play(def.animation, def.loop)
    return skeleton
  },
  list(def) {
    const list = place(new UiList(), def)
    list.setUp(def)
    return list
  },
  group: (def) => place(new UiGroup(), def),
}
