/**
 * Runs the whole app with random events. There are four kinds of runs: `faults` (evenings on failing phones and
 * networks), `hands` (of cards), `orders` (a player who orders and pays in every way) and `restless` (a player who
 * touches everything). `--seeds 1000` sets the number of runs, `--from 1` the first seed, `--only restless` the kinds,
 * `--jobs 4` the number of processes. A seed that fails is the bug report.
 */
import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { installPackages } from './install.mjs'

const text = (usual) => ({ type: 'string', default: String(usual) })
const { values } = parseArgs({
  options: {
    seeds: text(100),
    from: text(1),
    only: text('faults,hands,orders,restless'),
    jobs: text(availableParallelism()),
  },
})
const kinds = values.only.split(',')
const [seeds, from, jobs] = [values.seeds, values.from, values.jobs].map(Number)
if (!(seeds > 0 && from > 0 && jobs > 0)) throw new Error('--seeds, --from and --jobs take numbers from 1 on')

installPackages()

const folder = mkdtempSync(join(tmpdir(), 'worlds-'))
/** How many seeds a process runs: enough to be worth its start, and few enough that the first results come soon. */
const portion = Math.min(25, Math.ceil(seeds / jobs))
const firsts = Array.from({ length: Math.ceil(seeds / portion) }, (_, index) => from + index * portion)
const waiting = firsts.flatMap((first) => kinds.map((kind) => [kind, first]))
const totals = {}
const failures = []

const read = (file) => (existsSync(file) ? readFileSync(file, 'utf8') : '')

async function run(kind, first) {
  const count = Math.min(portion, from + seeds - first)
  const [counts, results] = ['counts', 'results'].map((name) => join(folder, `${kind}-${first}-${name}`))
  const env = { ...process.env, WORLD_SEEDS: `${first}+${count}`, WORLD_REPORT: counts }
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile=${results}`]
  const child = spawn('npx', ['vitest', 'run', `tests/${kind}.test.ts`, '-t', ': seed ', ...reporters], { env })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (data) => (output += data))
  const code = await new Promise((done) => child.on('close', done))

  for (const line of read(counts).split('\n').filter(Boolean))
    for (const [name, number] of Object.entries(JSON.parse(line))) totals[name] = (totals[name] ?? 0) + number
  const range = `${kind} ${first} to ${first + count - 1}`
  if (code === 0) return console.log(`${range}: ok`)
  const tests = JSON.parse(read(results) || '{}').testResults?.[0]?.assertionResults ?? []
  const titles = tests.filter(({ status }) => status === 'failed').map(({ title }) => title)
  const failed = [...new Set(titles.map((title) => title.split(' ').at(-1)))]
  failures.push(...(failed.length > 0 ? failed.map((seed) => `${kind} ${seed}`) : [range]))
  console.log(`${output}\n${range}: FAILED ${failed.join(' ')}`)
}

/** The classes of the app's screens, without those that are only bases. */
function screens() {
  const files = readdirSync('src', { recursive: true }).filter((file) => /(?<!\.test)\.ts$/.test(file))
  const code = files.map((file) => readFileSync(join('src', file), 'utf8')).join('\n')
  const names = [...code.matchAll(/class (\w+Comp)\b.* extends /g)].map(([, name]) => name)
  return names.filter((name) => !code.includes(`extends ${name}`))
}

async function work() {
  for (let next = waiting.shift(); next; next = waiting.shift()) await run(...next)
}

await Promise.all(Array.from({ length: jobs }, work))
rmSync(folder, { recursive: true })
const counts = Object.entries(totals).filter(([name]) => !name.endsWith('Comp'))
if (counts.length > 0) console.log(`survived: ${counts.map(([name, number]) => `${number} ${name}`).join(', ')}`)
const unseen = screens().filter((name) => !totals[name])
if (kinds.includes('restless') && seeds >= 100) console.log(`never seen: ${unseen.join(', ')}`)
console.log(`failed: ${failures.length} of ${seeds * kinds.length}`, ...failures.map((each) => `\n  ${each}`))
process.exit(failures.length > 0 ? 1 : 0)
