/**
 * Fails if a folder imports from one that comes later in the list below, if a file outside the platform layer uses the
 * machine's clock or chance directly, if imports go in a circle, or if a file uses what the oldest browsers lack.
 * `import type` may point anywhere.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize, relative } from 'node:path'

const root = join(import.meta.dirname, '..', 'src')

/** Each folder may import from itself and from those that come before it. */
const layers = [
  'platform/base',
  'platform/io',
  'platform/engine',
  'platform/ui',
  'platform/host',
  'platform/dom',
  'net/defs',
  'net/core',
  'net/lobby',
  'net/room',
  'sdk',
  'framework/core',
  'framework/ui',
  'framework/services',
  'framework/managers',
  'framework/session',
  'framework/states',
  'framework/index.ts',
  'shell/report',
  'shell/common',
  'shell/overlays',
  'shell/loading',
  'shell/start',
  'hall/common',
  'hall/rooms',
  'hall/box',
  'hall/services',
  'hall/main',
  'hall/mini',
  'game218/rules',
  'game218/client',
  // These two import from each other: the table opens the extras, which are made of the table's components.
  ['game218/table', 'game218/extras'],
  'game218/replay',
  'activities/shared',
  'activities',
  'first-files.ts',
  'scripts.ts',
  'mini-build.ts',
  'main.ts',
]

const layerOf = (path: string) =>
  layers.findIndex((layer) => [layer].flat().some((each) => `${path}/`.startsWith(`${each}/`) || `${path}.ts` === each))

const PAST_THE_CLOCK = [
  /\b(Date|performance)\.now\b|\bMath\.random\b|\bDate\(\)|\bnew Date\b(?!\()/,
  // The app's own methods with these names, such as `clock.setTimeout`, aren't matched.
  /(?<![.\w])(setTimeout|setInterval|requestAnimationFrame)\b(?!\(\w+:)/,
  /\b(window|globalThis|self)\.(setTimeout|setInterval|requestAnimationFrame)\b/,
]

/**
 * What Chromium 92 or Safari 16 lacks and the compiler allows. The language's newer methods are errors for the compiler
 * already, because of `lib` in tsconfig.json.
 */
const TOO_NEW = [
  // Syntax errors: with one of these, nothing of the app's script runs.
  /\(\?<[=!]|\bstatic \{/,
  /\b(structuredClone|checkVisibility|startViewTransition|URL\.(canParse|parse)|AbortSignal\.(any|timeout))\(/,
  /\.role = /,
]

/**
 * Removes comments but keeps the line numbers. Strings are matched first, so that the slashes in a link don't count as
 * a comment.
 */
const withoutComments = (text: string) =>
  text.replace(/'(?:\\.|[^'\\\n])*'|"(?:\\.|[^"\\\n])*"|`(?:\\.|[^`\\])*`|\/\/.*|\/\*[\s\S]*?\*\//g, (found) =>
    found.startsWith('/') ? found.replace(/.+/g, '') : found,
  )

const faults: string[] = []
/** The files that each file imports when it runs. */
const imports = new Map<string, string[]>()

const files = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter((f) => /\.ts$/.test(f))
for (const file of files) {
  const path = file.replaceAll('\\', '/')
  const text = readFileSync(join(root, file), 'utf8')
  const own = layerOf(path)
  if (own < 0) {
    faults.push(`${path}: stands in no known folder`)
    continue
  }
  const isTest = /\.test\.ts$|\/test-[^/]+$/.test(path)
  if (!path.startsWith('framework/') && !isTest && /core\/later-singletons'/.test(text))
    faults.push(`${path}: imports laterSingletons`)
  const needs: string[] = []
  if (!isTest) imports.set(path, needs)
  for (const [, clause, from] of text.matchAll(/^(?:import|export)\s+([^'"]*?\bfrom\s+)?['"](\.[^'"]+)['"]/gm)) {
    if (/^type\b|^\{(\s*type [\w ]+,?)+\s*\}/.test(clause ?? '')) continue
    const target = relative(root, normalize(join(root, dirname(path), from as string))).replaceAll('\\', '/')
    needs.push(`${target}.ts`, `${target}/index.ts`)
    if (!isTest && !target.startsWith('..') && layerOf(target) > own) faults.push(`${path}: imports ${target}`)
  }
  if (isTest) continue
  withoutComments(text)
    .split('\n')
    .forEach((line, index) => {
      if (!path.startsWith('platform/') && PAST_THE_CLOCK.some((use) => use.test(line)))
        faults.push(`${path}:${index + 1}: past the one clock: ${line.trim()}`)
      if (TOO_NEW.some((use) => use.test(line)))
        faults.push(`${path}:${index + 1}: too new for the oldest browsers: ${line.trim()}`)
    })
}

const seen = new Set<string>()
function follow(file: string, way: string[]): void {
  if (way.includes(file)) faults.push(`a circle of imports: ${[...way.slice(way.indexOf(file)), file].join(' > ')}`)
  if (seen.has(file)) return
  seen.add(file)
  for (const next of imports.get(file) ?? []) follow(next, [...way, file])
}
for (const file of imports.keys()) follow(file, [])

if (faults.length > 0) {
  console.error(faults.join('\n'))
  process.exit(1)
}
