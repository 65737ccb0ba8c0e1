/** Runs every bench there is and prints each figure beside what the same run of the same machine is measured by. */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Measurement } from './net'

type Bench = () => Measurement[] | Promise<Measurement[]>

const benches = {
  net: 'netBench',
  'lobby-list': 'lobbyListBench',
  rules: 'rulesBench',
  hints: 'hintsBench',
  hands: 'handsBench',
  'card-table': 'cardTableBench',
  replay: 'replayBench',
}

const rows = [['figure', 'ms', 'yardstick', 'ms', 'ratio']]
for (const [file, name] of Object.entries(benches)) {
  const path = join(import.meta.dirname, `${file}.ts`)
  if (!existsSync(path)) continue
  const bench = ((await import(path)) as Record<string, Bench>)[name]
  if (!bench) throw new Error(`${path} has no ${name}`)
  try {
    for (const { name: figure, ms, yardstick, yardstickMs } of await bench())
      rows.push([figure, ms.toFixed(3), yardstick, yardstickMs.toFixed(3), (ms / yardstickMs).toFixed(1)])
  } catch (error) {
    console.error(`${name} failed:`, error)
    process.exitCode = 1
  }
}

const widths = rows[0]!.map((_, column) => Math.max(...rows.map((row) => row[column]!.length)))
const isNumber = (column: number) => column !== 0 && column !== 2
for (const row of rows)
  console.log(row.map((cell, i) => (isNumber(i) ? cell.padStart(widths[i]!) : cell.padEnd(widths[i]!))).join('  '))
