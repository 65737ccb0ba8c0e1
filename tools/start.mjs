/** Starts the local back end and the app; both end together. */
import { spawn } from 'node:child_process'
import { installPackages } from './install.mjs'

installPackages()

// Run by Node itself, not by npx, so that a signal reaches them.
const children = [
  ['--import', 'tsx', 'server/main.ts'],
  ['node_modules/vite/bin/vite.js', '--clearScreen', 'false'],
].map((options) => spawn(process.execPath, options, { stdio: 'inherit' }))

function end(code) {
  for (const child of children) child.kill()
  process.exitCode = code
}

for (const child of children) child.on('exit', (code) => end(code ?? 0))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0))
