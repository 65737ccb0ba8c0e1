import { type AssetSource, useAssets } from '../engine/assets'

/** The kit is what packages are made with; the app needs only its drawings. The mini-game brings its own screens. */
const data = import.meta.glob(
  ['/assets/**/*.{ts,json}', '!/assets/kit/**', '!**/*.test.ts', '!**/mini*.ts', '!/assets/loadingMini/**'],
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

const readers = new Map([...inside(data), ...inside(texts)])
const addresses = inside(pictures)

/** What is packaged with the app: everything below `assets/`. */
export const bundledAssets: AssetSource = {
  get paths() {
    return [...readers.keys(), ...addresses.keys()]
  },
  version: import.meta.env.DATA_VERSION,
  async read(path) {
    const read = readers.get(path)
    if (!read) throw new Error(`no asset "${path}"`)
    return read()
  },
  url: (path) => addresses.get(path),
}

/** For what only one build has. */
export function bundleToo(found: typeof data): void {
  for (const [path, read] of inside(found)) readers.set(path, read)
  useAssets(bundledAssets)
}
