/** Everything that has to hold: types, lint, folder order, unit and world tests, the build, the built app in a browser. */
import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages } from './install.mjs'

installPackages()

const reports = mkdtempSync(join(tmpdir(), 'test-'))
/**
 * A plain command counts as one here, a test run as the number of its tests.
 */
let passed = 0
let failed = 0

/** Runs a command quietly; its output is shown when it fails. */
function run(name, command) {
  const started = performance.now()
  return new Promise((done) => {
    const child = spawn(command[0], command.slice(1), { stdio: ['ignore', 'pipe', 'pipe'] })
    let output = ''
    child.stdout.on('data', (data) => (output += data))
    child.stderr.on('data', (data) => (output += data))
    // Waits for `close` rather than `exit`, so that all output has arrived before it is printed.
    // The promise gives false for a failed command and doesn't reject, so the other checks go on.
    child.on('close', (code) => {
      const seconds = ((performance.now() - started) / 1000).toFixed(1)
      console.log(`${code === 0 ? 'ok  ' : 'FAIL'} ${name} (${seconds} s)`)
      if (code !== 0) console.log(output)
      done(code === 0)
    })
  })
}

async function check(name, ...command) {
  if (await run(name, command)) passed++
  else failed++
}

async function tests(name, ...options) {
  const report = join(reports, `${name}.json`)
  const ok = await run(name, [
    'npx',
    'vitest',
    'run',
    ...options,
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${report}`,
  ])
  let counted = { numPassedTests: 0, numFailedTests: 0 }
  // Without a readable report, as when the runner stops early, both counts stay 0 and the exit
  // code decides.
  try {
    counted = JSON.parse(readFileSync(report, 'utf8'))
  } catch {}
  passed += counted.numPassedTests
  // A run that fails with no failed test still counts as one failure: 3 failed tests add 3, but 0
  // with a bad exit code add 1.
  failed += counted.numFailedTests || (ok ? 0 : 1)
}

await Promise.all([
  check('types', 'npx', 'tsc', '--noEmit'),
  check('lint', 'npx', 'biome', 'ci', '--colors=off', '.'),
  check('folder order', 'npx', 'tsx', 'tools/check-layers.ts'),
  check('build', 'npx', 'vite', 'build', '--logLevel', 'warn'),
  tests('unit and world tests'),
])
// Starts only after the group above has ended, because these tests open the app that `build`
// makes.
await tests('browser tests', '--config', 'tests/browser/vitest.config.ts')

rmSync(reports, { recursive: true })
console.log(`${passed} passed, ${failed} failed`)
process.exit(failed > 0 ? 1 : 0)
