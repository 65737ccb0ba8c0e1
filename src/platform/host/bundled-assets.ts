import { type AssetSource, useAssets } from '../engine/assets'

/** Comes with the app's own script: without any of it there is no first window, and each file more could be lost. */
const first = import.meta.glob(
  ['/assets/{resources,loadingApp,tovi}/**/*.{ts,json}', '!/assets/tovi/screens/**', '!**/*.test.ts'],
  { import: 'default', eager: true },
)
/** The kit is what packages are made with; the app needs only its drawings. The mini-game brings its own screens. */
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

/** What is packaged with the app: everything below `assets/`. */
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

/** For what only one build has: what comes with its script, and what comes later. */
export function bundleToo(now: typeof first, then: typeof later): void {
  for (const [path, content] of inside(now)) ready.set(path, content)
  for (const [path, read] of inside(then)) readers.set(path, read)
  useAssets(bundledAssets)
}
