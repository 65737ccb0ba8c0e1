/** Starts the local back end and the app; both end together. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { installPackages } from './install.mjs'

installPackages()

// The back end says for itself which of its ports is taken; the page's server wouldn't name the setting.
const pagePort = Number(process.env.PAGE_PORT ?? 5173)
try {
  const probe = createServer().listen(pagePort, '127.0.0.1')
  await once(probe, 'listening')
  await once(probe.close(), 'close')
} catch (error) {
  console.error(`页面无法启动：${error.message}。请用 PAGE_PORT 另选一个端口。`)
  process.exit(1)
}

// Run by Node itself, not by npx, so that a signal reaches them.
const children = [
  ['--import', 'tsx', 'server/main.ts'],
  // Several may run side by side, each on its own port.
  ['node_modules/vite/bin/vite.js', '--clearScreen', 'false', '--bypass-lock'],
].map((options) => spawn(process.execPath, options, { stdio: 'inherit' }))

/** The first to end says how it went: the other one only follows. */
function end(code) {
  process.exitCode ??= code
  for (const child of children) child.kill()
}

// The database reads its file straight from the disk, and damage there may end the process without a word.
children[0].on('exit', (_code, signal) => {
  if (['SIGSEGV', 'SIGBUS', 'SIGABRT'].includes(signal))
    console.error(`后端意外结束（${signal}），数据可能已损坏。请检查数据目录，或用 DATA_DIR 另选一个目录。`)
})
for (const child of children) child.on('exit', (code) => end(code ?? 1))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0))
