/*
 * Runs the world test through Vitest, started from code, and turns the numbers left in a temporary
 * file into two measurements. The file's path goes over in an environment variable, so that is set
 * before the run starts.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startVitest } from 'vitest/node'
import type { Measurement } from './net'

/** Hands that the whole app plays against robots, on a clock that doesn't wait. */
export async function handsBench(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const file = join(folder, 'hands')
  process.env.WORLD_REPORT = file
  try {
    const run = await startVitest('test', [], { include: ['bench/hands-world.ts'], watch: false, reporters: [{}] })
    await run.close()
    const { whole, app, table } = JSON.parse(readFileSync(file, 'utf8'))
    return [
      {
        name: 'hands: one in a world, played by the whole app',
        ms: whole,
        yardstick: 'the table without an app',
        yardstickMs: table,
      },
      { name: "hands: the app's part of that", ms: app, yardstick: 'the whole hand', yardstickMs: whole },
    ]
  } finally {
    // The other benches share this process, so the path must not outlast the folder.
    delete process.env.WORLD_REPORT
    rmSync(folder, { recursive: true })
  }
}
