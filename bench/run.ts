/**
 * Runs the named benches, or all but the long ones. Prints each figure beside its yardstick, which is measured in the
 * same run.
 */
import { loadavg } from 'node:os'
import type { Measurement } from './net'

type Bench = () => Promise<Measurement[]>

/**
 * A module is imported when its bench is called, so a run doesn't load the benches that it leaves
 * out.
 */
const usual: Record<string, Bench> = {
  net: async () => (await import('./net')).netBench(),
  'lobby-list': async () => (await import('./lobby-list')).lobbyListBench(),
  rules: async () => (await import('./rules')).rulesBench(),
  hints: async () => (await import('./hints')).hintsBench(),
  hands: async () => (await import('./hands')).handsBench(),
  saves: async () => (await import('./saves')).savesBench(),
  'card-table': async () => (await import('./card-table')).cardTableBench(),
  replay: async () => (await import('./replay')).replayBench(),
  start: async () => (await import('./start')).startBench(),
  hall: async () => (await import('./hall')).hallBench(),
}
/**
 * `hour` runs only when it is named, because the list for a call without names comes from `usual`.
 */
const benches: Record<string, Bench> = { ...usual, hour: async () => (await import('./hour')).hourBench() }

const named = process.argv.slice(2)
const rows = [['figure', 'ms', 'yardstick', 'ms', 'ratio']]
for (const name of named.length > 0 ? named : Object.keys(usual)) {
  try {
    const bench = benches[name]
    // Thrown inside the `try`, so a wrong name is reported like a failed bench and the next name
    // still gets its turn.
    if (!bench) throw new Error(`there are only ${Object.keys(benches).join(', ')}`)
    // A ratio above 1 is slower than the yardstick: 3 ms beside 2 ms gives 1.5.
    for (const { name: figure, ms, yardstick, yardstickMs } of await bench())
      rows.push([figure, ms.toFixed(3), yardstick, yardstickMs.toFixed(3), (ms / yardstickMs).toFixed(1)])
  } catch (error) {
    console.error(`${name} failed:`, error)
    // Lets the other benches go on, but the process still ends with a failure.
    process.exitCode = 1
  }
}

const widths = rows[0]!.map((_, column) => Math.max(...rows.map((row) => row[column]!.length)))
/**
 * Texts stand in columns 0 and 2, so those are padded on the right and the others on the left.
 */
const isNumber = (column: number) => column !== 0 && column !== 2
for (const row of rows)
  console.log(row.map((cell, i) => (isNumber(i) ? cell.padStart(widths[i]!) : cell.padEnd(widths[i]!))).join('  '))
console.log(`load of the machine in the last five minutes: ${loadavg()[1]!.toFixed(1)}`)
