/**
 * npm run gallery                                   the components of all packages, in the browser
 * npm run gallery -- --shots DIR                    a picture of each, in DIR/package/component.png
 * npm run gallery -- --shots DIR common             ... of one package
 * npm run gallery -- --shots DIR common/AlertComp@c_state:two,mode:1 --size 2048x768
 */
import { existsSync, mkdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { createServer } from 'vite'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { shots: { type: 'string' }, size: { type: 'string', default: '1364x768' } },
})

/** Shadows and what hangs over the edge are in the picture too. */
const MARGIN = 24
const PAGES = 4

const server = await createServer({
  logLevel: 'error',
  server: { host: '127.0.0.1', port: 5180, strictPort: false, ...(values.shots ? { hmr: false, watch: null } : {}) },
  ...(values.shots ? { optimizeDeps: { noDiscovery: true } } : {}),
})
await server.listen()
const address = `http://127.0.0.1:${server.httpServer.address().port}/gallery.html`

if (!values.shots) console.log(`Gallery: ${address}`)
else {
  const failed = await takeShots(resolve(values.shots))
  await server.close()
  process.exit(failed ? 1 : 0)
}

async function takeShots(folder) {
  const { chromium } = await import('playwright-core')
  const [width, height] = values.size.split('x').map(Number)
  const executablePath = [process.env.CHROMIUM, '/usr/bin/chromium', '/usr/bin/google-chrome'].find(
    (path) => path && existsSync(path),
  )
  const browser = await chromium.launch({ executablePath, args: ['--no-sandbox'] })
  let failed = 0
  let good = 0
  const fail = (what, why) => {
    failed++
    console.log(`FAIL ${what}: ${why}`)
  }

  const openPage = async () => {
    const page = await browser.newPage({ viewport: { width, height } })
    const errors = []
    page.on('pageerror', (error) => errors.push(error.message))
    page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
    await page.goto(`${address}?bare`)
    const found = await page
      .evaluate(() => window.gallery.list())
      .catch((error) => {
        throw new Error([error.message, ...errors].join('\n'))
      })
    return { page, errors, ...found }
  }

  const first = await openPage()
  for (const fault of first.faults) fail('package', fault)
  const jobs = chosen(first.names, (what) => fail(what, 'no such component'))

  const work = async ({ page, errors }) => {
    for (let job = jobs.shift(); job; job = jobs.shift()) {
      const [pack, name, pages = ''] = job
      const what = `${pack}/${name}${pages && `@${pages}`}`
      errors.length = 0
      try {
        const at = await page.evaluate((job) => window.gallery.prepare(...job), job)
        for (const src of at.missing) errors.push(`no picture ${src}`)
        const screen = at.height >= height
        const margin = screen ? 0 : MARGIN
        const x = Math.max(0, at.x - margin)
        const y = Math.max(0, at.y - margin)
        const clip = {
          x,
          y,
          width: Math.min(width, at.x + at.width + margin) - x,
          height: Math.min(height, at.y + at.height + margin) - y,
        }
        mkdirSync(join(folder, pack), { recursive: true })
        await page.screenshot({
          path: join(folder, pack, `${name}${pages && `@${pages.replaceAll(':', '=')}`}.png`),
          clip,
        })
      } catch (error) {
        errors.push(error.message.replace(/^page\.evaluate: /, '').split('\n    at ')[0])
      }
      if (errors.length > 0) fail(what, errors.join('; '))
      else good++
    }
  }
  const total = jobs.length
  const others = Array.from({ length: Math.min(PAGES, Math.ceil(total / 8)) - 1 }, openPage)
  await Promise.all([work(first), ...others.map(async (page) => work(await page))])
  await browser.close()
  console.log(`${good} good, ${failed} failed: ${folder}`)
  return failed > 0
}

/** "package", "package/component" and "package/component@controller:page"; all components when nothing is named. */
function chosen(names, unknown) {
  if (positionals.length === 0) return names
  return positionals.flatMap((wish) => {
    const [, pack, name, pages] = /^([^/]+)(?:\/([^@]+))?(?:@(.*))?$/.exec(wish) ?? []
    const found = names.filter(([p, n]) => p === pack && (!name || n === name))
    if (found.length === 0) unknown(wish)
    return found.map((each) => (pages ? [...each, pages] : each))
  })
}
