/**
 * Runs the whole app with chance as its guest: evenings on failing phones and networks, hands of cards, and a player who
 * touches everything, as many as one asks for (`--seeds 1000`, from `--from 1` on, `--only restless`). A seed
 * that fails is the bug report.
 */
import { spawn } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { installPackages } from './install.mjs'

const { values } = parseArgs({
  options: { seeds: { type: 'string' }, from: { type: 'string' }, only: { type: 'string' } },
})
const kinds = values.only?.split(',') ?? ['faults', 'hands', 'restless']
const seeds = Number(values.seeds ?? 100)
const from = Number(values.from ?? 1)
if (!(seeds > 0 && from > 0)) throw new Error('--seeds and --from take numbers from 1 on')

installPackages()

const folder = mkdtempSync(join(tmpdir(), 'worlds-'))
/** Few enough that a run shows something soon. */
const PORTION = 25
const waiting = Array.from({ length: Math.ceil(seeds / PORTION) }, (_, index) => from + index * PORTION)
const totals = {}
let failed = 0

function run(first) {
  const count = Math.min(PORTION, from + seeds - first)
  const report = join(folder, String(first))
  const env = { ...process.env, WORLD_SEEDS: `${first}+${count}`, WORLD_REPORT: report }
  return new Promise((done) => {
    const command = ['vitest', 'run', '--no-file-parallelism', ...kinds.map((kind) => `tests/${kind}.test.ts`)]
    const child = spawn('npx', command, { env, stdio: ['ignore', 'pipe', 'pipe'] })
    let output = ''
    child.stdout.on('data', (data) => (output += data))
    child.stderr.on('data', (data) => (output += data))
    child.on('close', (code) => {
      if (code !== 0) {
        failed++
        console.log(output)
      }
      let lines = ''
      try {
        lines = readFileSync(report, 'utf8')
      } catch {}
      for (const line of lines.split('\n').filter(Boolean))
        for (const [name, number] of Object.entries(JSON.parse(line))) totals[name] = (totals[name] ?? 0) + number
      console.log(`seeds ${first} to ${first + count - 1}: ${code === 0 ? 'ok' : 'FAILED'}`)
      done()
    })
  })
}

/** The classes of the app's screens, without those that are only bases. */
function screens() {
  const files = readdirSync('src', { recursive: true }).filter((file) => /(?<!\.test)\.ts$/.test(file))
  const code = files.map((file) => readFileSync(join('src', file), 'utf8')).join('\n')
  const names = [...code.matchAll(/class (\w+Comp)\b/g)].map(([, name]) => name)
  return names.filter((name) => !code.includes(`extends ${name}`))
}

async function work() {
  for (let first = waiting.shift(); first !== undefined; first = waiting.shift()) await run(first)
}

await Promise.all(Array.from({ length: Math.max(1, availableParallelism() >> 1) }, work))
rmSync(folder, { recursive: true })
const counts = Object.entries(totals).filter(([name]) => !name.endsWith('Comp'))
console.log(`survived: ${counts.map(([name, number]) => `${number} ${name}`).join(', ')}`)
if (kinds.includes('restless'))
  console.log(
    `never seen: ${screens()
      .filter((name) => !totals[name])
      .join(', ')}`,
  )
process.exit(failed > 0 ? 1 : 0)
