import { type AssetSource, useAssets } from '../engine/assets'

/**
 * The assets of the first window. They are part of the app's script, so that the window opens even if other files fail
 * to load.
 */
const first = import.meta.glob(
  ['/assets/{resources,loadingApp,tovi}/**/*.{ts,json}', '!/assets/tovi/screens/**', '!**/*.test.ts'],
  { import: 'default', eager: true },
)
/**
 * The assets that are loaded when they are needed. `assets/kit` is left out, because each package already contains the
 * parts of the kit that it uses. The mini-game build of this app adds its own screens with `addBundledAssets`.
 */
const later = import.meta.glob(
  ['/assets/**/*.{ts,json}', '!/assets/{kit,resources,loading*,tovi}/**', '!**/*.test.ts', '!**/mini*.ts'],
  { import: 'default' },
)
const texts = import.meta.glob('/assets/**/*.txt', { query: '?raw', import: 'default' })
const pictures = import.meta.glob<string>('/assets/**/*.{svg,png,jpg,webp,webm}', {
  query: '?url',
  import: 'default',
  eager: true,
})

const inside = <T>(found: Record<string, T>) =>
  new Map(Object.entries(found).map(([path, value]) => [path.slice('/assets/'.length), value]))

const readers = new Map([...inside(later), ...inside(texts)])
const ready = inside(first)
const addresses = inside(pictures)

/** All files below `assets/` that the app needs. */
export const bundledAssets: AssetSource = {
  get paths() {
    return [...ready.keys(), ...readers.keys(), ...addresses.keys()]
  },
  version: import.meta.env.DATA_VERSION,
  async read(path) {
    if (ready.has(path)) return ready.get(path)
    const read = readers.get(path)
    if (!read) throw new Error(`no asset "${path}"`)
    return read()
  },
  url: (path) => addresses.get(path),
}

/**
 * Adds assets that only one build of the app has, such as the mini-game build. `now` holds assets that are already
 * loaded. `then` holds functions that load an asset when it is needed.
 */
export function addBundledAssets(now: typeof first, then: typeof later): void {
  for (const [path, content] of inside(now)) ready.set(path, content)
  for (const [path, read] of inside(then)) readers.set(path, read)
  useAssets(bundledAssets)
}
