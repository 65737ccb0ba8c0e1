/** Starts the local back end and the app; both end together. */
import { spawn } from 'node:child_process'
import { installPackages } from './install.mjs'

installPackages()

const children = [
  ['npx', 'tsx', 'server/main.ts'],
  ['npx', 'vite', '--clearScreen', 'false'],
].map(([command, ...options]) => spawn(command, options, { stdio: 'inherit' }))

function end(code) {
  for (const child of children) child.kill()
  process.exitCode = code
}

for (const child of children) child.on('exit', (code) => end(code ?? 0))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0))
