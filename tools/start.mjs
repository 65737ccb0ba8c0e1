/** Starts the local back end and the app; both end together. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { installPackages } from './install.mjs'

installPackages()

// If the page's port is taken, the message must name the setting that changes it. Vite's own message doesn't. The back
// end checks its ports by itself.
const pagePort = Number(process.env.PAGE_PORT ?? 5173)
try {
  const probe = createServer().listen(pagePort, '127.0.0.1')
  await once(probe, 'listening')
  await once(probe.close(), 'close')
} catch (error) {
  console.error(`页面无法启动：${error.message}。请用 PAGE_PORT 另选一个端口。`)
  process.exit(1)
}

// Node runs the children directly, without npx, so that signals reach them.
const children = [
  ['--import', 'tsx', 'server/main.ts'],
  // `--bypass-lock` lets several servers run side by side, each on its own port.
  ['node_modules/vite/bin/vite.js', '--clearScreen', 'false', '--bypass-lock'],
].map((options) => spawn(process.execPath, options, { stdio: 'inherit' }))

/** Ends both children. The exit code is that of the first one that ended. */
function end(code) {
  process.exitCode ??= code
  for (const child of children) child.kill()
}

// A damaged database file can crash the back end without any message.
children[0].on('exit', (_code, signal) => {
  if (['SIGSEGV', 'SIGBUS', 'SIGABRT'].includes(signal))
    console.error(`后端意外结束（${signal}），数据可能已损坏。请检查数据目录，或用 DATA_DIR 另选一个目录。`)
})
for (const child of children) child.on('exit', (code) => end(code ?? 1))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0))
