/**
 * npm run gallery                                          scenes and packages in the browser, to look at and to use
 * npm run gallery -- --shots DIR --scenes                  a picture of each scene, in DIR/file/scene.png
 * npm run gallery -- --shots DIR --scenes login play/bomb --size 1364x768,2048x768,1024x768
 * npm run gallery -- --shots DIR                           a picture of each component, in DIR/package/component.png
 * npm run gallery -- --shots DIR common common/AlertComp@c_state:2
 */
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { createServer } from 'vite'
import { takeShots } from './gallery/shots.mjs'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { shots: { type: 'string' }, scenes: { type: 'boolean' }, size: { type: 'string', default: '1364x768' } },
})

/**
 * Settings for taking pictures. The page is loaded again for each scene, so the browser may keep its files, and changes
 * to files aren't watched.
 */
const forShots = { port: 0, hmr: false, ws: false, watch: null, headers: { 'Cache-Control': 'max-age=3600' } }

const server = await createServer({
  logLevel: 'error',
  resolve: { alias: { './fresh-start': join(import.meta.dirname, 'gallery/fresh-start.ts') } },
  optimizeDeps: { noDiscovery: true },
  server: { host: '127.0.0.1', port: 5180, strictPort: false, ...(values.shots ? forShots : {}) },
})
await server.listen()
const address = `http://127.0.0.1:${server.httpServer.address().port}/gallery.html`

if (!values.shots) console.log(`Gallery: ${address}`)
else {
  const subject = values.scenes ? 'scenes' : 'packages'
  const sizes = values.size.split(',')
  const isGood = await takeShots({ address, subject, wishes: positionals, sizes, folder: resolve(values.shots) })
  await server.close()
  process.exit(isGood ? 0 : 1)
}
