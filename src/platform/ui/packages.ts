import type { UiComponent } from './component'
import type { ComponentDef, ItemDef, PackageDef } from './package'

/** An item with its package, name and address. */
export interface FoundItem {
  pack: PackageDef
  name: string
  /** The address in the form "ui://package/item", even if the item was found by its ids. */
  url: string
  item: ItemDef
}

export type ComponentClass<T extends UiComponent = UiComponent> = new () => T

const packages = new Map<string, PackageDef>()
const byId = new Map<string, PackageDef>()
const classes = new Map<string, ComponentClass>()

/** Registers a package. Replaces an earlier package with the same name. */
export function addPackage(pack: PackageDef): PackageDef {
  packages.set(pack.name, pack)
  if (pack.id) byId.set(pack.id, pack)
  return pack
}

export function removePackage(name: string): void {
  const pack = packages.get(name)
  packages.delete(name)
  if (pack?.id) byId.delete(pack.id)
}

export const findPackage = (name: string): PackageDef | null => packages.get(name) ?? null

/** Finds an item by its address: "ui://package/item", or the older form "ui://" + package id + item id. */
export function findItem(url: string): FoundItem | null {
  if (!url.startsWith('ui://')) return null
  const slash = url.indexOf('/', 5)
  const pack = slash < 0 ? byId.get(url.slice(5, 13)) : packages.get(url.slice(5, slash))
  const name = slash < 0 ? pack?.ids?.[url.slice(13)] : url.slice(slash + 1)
  const item = name === undefined || !pack || !Object.hasOwn(pack.items, name) ? undefined : pack.items[name]
  return item ? { pack: pack!, name: name!, url: slash < 0 ? itemUrl(pack!.name, name!) : url, item } : null
}

export const itemUrl = (pack: string, name: string): string => `ui://${pack}/${name}`

export const urlExists = (url: string): boolean => findItem(url) !== null

/**
 * Makes the factory build components with this address as objects of the class `type`. A later call replaces the class.
 */
export function bindClass(url: string, type: ComponentClass): void {
  classes.set(url, type)
}

export const boundClass = (url: string): ComponentClass | null => classes.get(url) ?? null

export function unbindClass(url: string): void {
  classes.delete(url)
}

/**
 * Builds components. The factory sets `build`, so that lists and loaders can call `build` without importing the classes
 * of all components.
 */
export const builder = {
  build(_source: string | ComponentDef): UiComponent {
    throw new Error('platform/ui/factory is not loaded')
  },
}
