import { join } from 'node:path'
import type { BrowserContextOptions, Page } from 'playwright-core'
import { createServer, preview } from 'vite'
import { launchChromium } from '../../tools/chromium.mjs'

const root = join(import.meta.dirname, '..', '..')

export interface OpenPage {
  page: Page
  /** Ends the browser and the server behind the page. */
  close(): Promise<void>
}

interface Options extends BrowserContextOptions {
  /** The module that an otherwise empty page runs, from the project's root. Without one it is the built app. */
  module?: string
  /** What follows the address, as in "?seed=1". */
  query?: string
  /** Where the built app is served; any free port when nobody has to know it before. */
  port?: number
}

/** Opens a page in a browser of its own, from a server of its own on a free port. */
export async function openPage({ module, query = '', port = 0, ...options }: Options = {}): Promise<OpenPage> {
  const server = module ? await serveModule(module) : await serveBuilt(port)
  const browser = await launchChromium()
  const close = async () => {
    await browser.close()
    await server.close()
  }
  try {
    const context = await browser.newContext({ viewport: { width: 1364, height: 768 }, locale: 'zh-CN', ...options })
    const page = await context.newPage()
    page.on('pageerror', (error) => console.error('page:', error))
    await page.goto(server.url + query)
    return { page, close }
  } catch (error) {
    await close()
    throw error
  }
}

const host = '127.0.0.1'

async function serveModule(module: string) {
  const html = `<!doctype html><html lang="zh-CN"><link rel="icon" href="data:,"><body style="background:#071b20">
    <div id="stage" style="position:fixed;inset:0"></div><script type="module" src="/${module}"></script>`
  const server = await createServer({
    root,
    logLevel: 'error',
    cacheDir: join(root, 'node_modules/.vite-tests'),
    // A module may open a world, as the gallery does.
    resolve: { alias: { './fresh-start': join(root, 'tools/gallery/fresh-start.ts') } },
    server: { host, port: 0, strictPort: false, hmr: false, watch: null },
    plugins: [
      {
        name: 'empty page',
        configureServer({ middlewares }) {
          middlewares.use((request, response, next) => {
            if (request.url !== '/' && !request.url?.startsWith('/?')) return next()
            response.setHeader('Content-Type', 'text/html; charset=utf-8')
            response.end(html)
          })
        },
      },
    ],
  })
  await server.listen()
  return { url: addressOf(server), close: () => server.close() }
}

async function serveBuilt(port: number) {
  const server = await preview({ root, logLevel: 'error', preview: { host, port, strictPort: port > 0 } })
  return { url: addressOf(server), close: () => server.close() }
}

function addressOf({ httpServer }: { httpServer: { address(): unknown } | null }): string {
  const { port } = httpServer!.address() as { port: number }
  return `http://${host}:${port}/`
}
