import { reportError } from '../base/errors'
import type { ComponentDef, PackageDef, SoundDef } from '../ui/package'
import { files } from './files'
import { loadModule } from './modules'
import type { PrefabDef } from './prefab'
import { fetchBytes } from './transfer'

/** Where packaged assets come from. Files are named by their path, as in "hall/fui/common.ts". */
export interface AssetSource {
  readonly paths: readonly string[]
  /** Changes whenever the packaged data change. */
  readonly version?: string
  /** The content: a module's default export, parsed JSON, or a text. */
  read(path: string): Promise<unknown>
  /** The address by which the page loads a picture; undefined if there is none at this path. */
  url(path: string): string | undefined
}

/** For each kind of asset, the type of the loaded asset. */
export interface AssetKinds {
  json: { name: string; json: unknown }
  text: { name: string; text: string }
  /** `src` can be used as the `src` of a picture `Visual`. */
  picture: { name: string; src: string }
  package: PackageDef
  prefab: PrefabDef
  /** A component that a `UiSkeleton` plays. Its transitions are the animations. */
  skeleton: ComponentDef
  sound: SoundDef
  /** The asset as a file that `files` can read at `path`, for code that works with files. */
  raw: { name: string; path: string }
}

export type AssetKind = keyof AssetKinds

const data = ['json', 'txt']
const pictures = ['svg', 'png', 'jpg', 'webp']
const endings: Record<AssetKind, string[]> = {
  json: ['json'],
  text: ['txt'],
  picture: pictures,
  package: ['ts', 'json'],
  prefab: ['ts', 'json'],
  skeleton: ['ts', 'json'],
  sound: ['ts', 'json'],
  raw: data,
}

interface AssetFile {
  path: string
  /** The path within the bundle, without the ending. */
  stem: string
  ending: string
}

let source: AssetSource = { paths: [], read: () => Promise.reject(new Error('no assets')), url: () => undefined }
let index = new Map<string, AssetFile[]>()

export function useAssets(next: AssetSource): void {
  source = next
  index = new Map()
  for (const path of next.paths) {
    const [, bundle, stem, ending] = /^([^/]+)\/(.+)\.(\w+)$/.exec(path) ?? []
    if (!bundle || !stem || !ending) continue
    if (!index.has(bundle)) index.set(bundle, [])
    index.get(bundle)!.push({ path, stem, ending })
  }
}

export const assetsVersion = (): string => source.version ?? ''

/** Makes an `AssetSource` from a record of paths and contents. The content of a picture is the picture's address. */
export const assetRecord = (record: Record<string, unknown>): AssetSource => ({
  paths: Object.keys(record),
  read: async (path) => record[path],
  url: (path) => record[path] as string | undefined,
})

const scripts = new Map<string, () => Promise<unknown>>()

/** Makes `loadBundle(name)` call `load`, which imports the bundle's code. */
export function registerScript(name: string, load: () => Promise<unknown>): void {
  scripts.set(name, load)
}

export const hasScript = (name: string): boolean => scripts.has(name)

/** A folder of `assets`. Its methods take the paths of files within the folder, without the files' endings. */
export class Bundle {
  constructor(readonly name: string) {}

  async load<K extends AssetKind>(path: string, kind: K): Promise<AssetKinds[K]> {
    const stem = path.replace(/\/(spriteFrame|texture)$/, '')
    const file = this.files(kind).find((each) => each.stem === stem)
    const asset = await (file ? read(file, kind) : this.drawn<K>(stem))
    if (!asset) throw new Error(`no ${kind} "${path}" in bundle "${this.name}"`)
    return asset
  }

  /** An asset that has no file because code draws it. The bundle's "drawn.ts" holds those assets by their paths. */
  private async drawn<K extends AssetKind>(stem: string): Promise<AssetKinds[K] | undefined> {
    const file = this.files().find((each) => each.stem === 'drawn')
    return file && ((await loadModule(() => source.read(file.path))) as Record<string, AssetKinds[K]>)[stem]
  }

  /** Loads all assets of that kind in the folder and below it. */
  loadDir<K extends AssetKind>(path: string, kind: K): Promise<AssetKinds[K][]> {
    return Promise.all(inFolder(this.files(kind), path).map((file) => read(file, kind)))
  }

  /** Fetches the asset's data in advance, so that `load` will be quick. Doesn't fetch pictures and films. */
  async preload(path: string): Promise<void> {
    const found = this.files().filter((file) => file.stem === path)
    if (found.length === 0) throw new Error(`no asset "${path}" in bundle "${this.name}"`)
    await Promise.all(found.map(warm))
  }

  /** Like `preload`, but for all assets of a folder. A folder without files is no error. */
  async preloadDir(path: string): Promise<void> {
    await Promise.all(inFolder(this.files(), path).map(warm))
  }

  private files(kind?: AssetKind): AssetFile[] {
    const all = index.get(this.name) ?? []
    return kind ? all.filter((file) => endings[kind].includes(file.ending)) : all
  }
}

const inFolder = (files: AssetFile[], path: string) => {
  const folder = path.replace(/[\\/]+$/, '')
  return folder ? files.filter((file) => file.stem.startsWith(`${folder}/`)) : files
}

/** Reads a file in advance. Pictures and films are left out, because the page fetches them itself. */
const warm = (file: AssetFile) =>
  [...pictures, 'webm'].includes(file.ending) ? undefined : loadModule(() => source.read(file.path))

async function read<K extends AssetKind>(file: AssetFile, kind: K): Promise<AssetKinds[K]> {
  const name = file.stem.slice(file.stem.lastIndexOf('/') + 1)
  const result = (value: unknown) => value as AssetKinds[K]
  if (kind === 'picture') return result({ name, src: file.path })
  const content = updated(file) ?? (await loadModule(() => source.read(file.path)))
  if (kind === 'json') return result({ name, json: content })
  if (kind === 'text') return result({ name, text: content })
  if (kind !== 'raw') return result(content)
  const text = typeof content === 'string' ? content : JSON.stringify(content)
  return result({ name, path: files.addPackaged(file.path, text) })
}

/**
 * The file's content from a hot update; undefined if no update has brought the file. Code is never taken from updates.
 */
function updated({ path, ending }: AssetFile): unknown {
  const bytes = data.includes(ending) ? files.readUpdated(path) : null
  if (!bytes) return undefined
  const text = new TextDecoder().decode(bytes)
  try {
    return ending === 'json' ? JSON.parse(text) : text
  } catch (error) {
    reportError(error, `updated file "${path}"`)
    return undefined
  }
}

const loadedBundles = new Map<string, Bundle>()
const loadingBundles = new Map<string, Promise<Bundle>>()

/** The bundle that is there from the start, without `loadBundle`. */
export const resources = new Bundle('resources')
loadedBundles.set('resources', resources)

/** A bundle's name, from the name itself or from an address that ends with it. */
const plainName = (address: string) => address.replace(/\/+$/, '').replace(/^.*\//, '')

export const getBundle = (name: string): Bundle | null => loadedBundles.get(plainName(name)) ?? null

/** Loads a bundle by name or address. All bundles come with the app, so options such as a priority are ignored. */
export function loadBundle(nameOrAddress: string, _options?: object): Promise<Bundle> {
  const name = plainName(nameOrAddress)
  const found = loadedBundles.get(name)
  if (found) return Promise.resolve(found)
  const running = loadingBundles.get(name) ?? openBundle(name).finally(() => loadingBundles.delete(name))
  loadingBundles.set(name, running)
  return running
}

async function openBundle(name: string): Promise<Bundle> {
  const script = scripts.get(name)
  if (!script && !index.has(name)) throw new Error(`no bundle "${name}"`)
  if (script) await loadModule(script)
  const bundle = new Bundle(name)
  loadedBundles.set(name, bundle)
  return bundle
}

export interface RemoteKinds {
  json: unknown
  text: string
  bytes: Uint8Array
}

/** Loads a single file from the writable folder or the web. */
export async function loadRemote<K extends keyof RemoteKinds>(address: string, kind: K): Promise<RemoteKinds[K]> {
  const bytes = /^https?:/.test(address) ? await fetchBytes(address) : files.readBytes(address)
  if (!bytes) throw new Error(`no file "${address}"`)
  const text = () => new TextDecoder().decode(bytes)
  return (kind === 'bytes' ? bytes : kind === 'text' ? text() : JSON.parse(text())) as RemoteKinds[K]
}

/**
 * The address by which the page loads a picture. `src` is a path below `assets/`, the path of a file in the writable
 * folder, or a web, data or blob URL, which is returned as it is. "" if there is no such picture.
 */
export function pictureUrl(src: string): string {
  if (/^(https?|data|blob):/.test(src)) return src
  return source.url(src) ?? files.dataUrl(src)
}
