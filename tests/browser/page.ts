import { writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { BrowserContextOptions, Page } from 'playwright-core'
import { build, preview } from 'vite'
import { launchChromium } from '../../tools/chromium.mjs'

const root = join(import.meta.dirname, '..', '..')

export interface OpenPage {
  page: Page
  /** Ends the browser and the server behind the page. */
  close(): Promise<void>
}

interface Options extends BrowserContextOptions {
  /**
   * The path, from the project's root, of a module that an otherwise empty page runs. By default the built app is
   * opened.
   */
  module?: string
  /** What follows the address, as in "?seed=1". */
  query?: string
  /** The port of the page's server; by default any free port. */
  port?: number
}

/** Opens a page in a new browser. The page has a server of its own. */
export async function openPage({ module, query = '', port = 0, ...options }: Options = {}): Promise<OpenPage> {
  const server = await serveBuilt(module ? await buildPage(module) : 'dist', port)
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

const PAGE = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><link rel="icon" href="data:,"><body style="background:#071b20">
  <div id="stage" style="position:fixed;inset:0"></div><script type="module" src="page.js"></script>`

/** Builds a page from a module, because a page of many single modules runs slower. Returns the folder. */
async function buildPage(module: string): Promise<string> {
  const outDir = join(root, 'node_modules/.pages', basename(module, '.ts'))
  const output = { entryFileNames: 'page.js', assetFileNames: '[name][extname]' }
  await build({
    root,
    configFile: false,
    logLevel: 'error',
    // The module may open a world. That needs the gallery's `fresh-start.ts`, and finds screens by the names of their
    // classes, which `minify` would change.
    resolve: { alias: { './fresh-start': join(root, 'tools/gallery/fresh-start.ts') } },
    build: {
      outDir,
      target: 'es2022',
      minify: false,
      cssCodeSplit: false,
      modulePreload: false,
      rolldownOptions: { input: module, output },
    },
  })
  await writeFile(join(outDir, 'index.html'), PAGE)
  return outDir
}

export async function serveBuilt(outDir: string, port: number) {
  const server = await preview({
    root,
    logLevel: 'error',
    build: { outDir },
    preview: { host, port, strictPort: port > 0 },
  })
  const { port: taken } = server.httpServer.address() as { port: number }
  return { url: `http://${host}:${taken}/`, close: () => server.close() }
}
