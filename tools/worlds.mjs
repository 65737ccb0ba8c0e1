/**
 * Runs the whole app with chance as its guest: evenings on failing phones and networks, and hands of cards, as many as
 * one asks for (`--seeds 1000`, from `--from 1` on). A seed that fails is the bug report.
 */
import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { installPackages } from './install.mjs'

const { values } = parseArgs({ options: { seeds: { type: 'string' }, from: { type: 'string' } } })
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
    const command = ['vitest', 'run', '--no-file-parallelism', 'tests/faults.test.ts', 'tests/hands.test.ts']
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

async function work() {
  for (let first = waiting.shift(); first !== undefined; first = waiting.shift()) await run(first)
}

await Promise.all(Array.from({ length: Math.max(1, availableParallelism() >> 1) }, work))
rmSync(folder, { recursive: true })
const counts = Object.entries(totals).map(([name, number]) => `${number} ${name}`)
console.log(`survived: ${counts.join(', ')}`)
process.exit(failed > 0 ? 1 : 0)
