import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { ProxyOptions } from 'vite'
import { defineConfig, type Plugin } from 'vitest/config'
import { agreementPages } from './tools/agreement-pages.ts'

/**
 * The local back end serves the app's development settings. If it isn't running, the answer is 404, and the app uses
 * the packaged settings.
 */
const backend: ProxyOptions = {
  target: `http://127.0.0.1:${process.env.HTTP_PORT ?? 8080}`,
  changeOrigin: true,
  configure: (proxy) => proxy.on('error', (_error, _request, answer) => 'req' in answer && answer.writeHead(404).end()),
}
const proxy = { '/config/appStatic.json': backend, '/recharge/till': backend }
const page = { host: '127.0.0.1', port: Number(process.env.PAGE_PORT ?? 5173), strictPort: true, proxy }

/**
 * Files that the page's server must not hand out: the back end's own, wherever its folder lies, and those that Vite
 * denies by default.
 */
const deny = ['secret', 'data.mdb*', '.env*', '.npmrc', '*.{crt,pem,key,p12,pfx,cer,der}', '**/.git/**']

const [APP, MINI] = ['index.html', 'mini.html']

/** The mini-game's page is the app's page with the contents of mini.html before the app's script. */
const miniPage: Plugin = {
  name: 'mini page',
  transformIndexHtml: {
    order: 'pre',
    handler: (own, { filename }) =>
      filename.endsWith(MINI)
        ? readFileSync(join(import.meta.dirname, APP), 'utf8').replace('<script type="module"', `${own}$&`)
        : own,
  },
  configureServer(server) {
    const { printUrls } = server
    server.printUrls = () => {
      printUrls()
      server.config.logger.info(`  ➜  小游戏版: ${server.resolvedUrls?.local[0]}${MINI}`)
    }
  },
}

const SETTINGS = 'public/config/appStatic.json'

/**
 * Stops the build if the operator's settings can't be read. The built app would wait for good settings without end, and
 * without telling why.
 */
const settingsCheck: Plugin = {
  name: 'settings check',
  apply: 'build',
  buildStart() {
    const file = join(import.meta.dirname, SETTINGS)
    if (!existsSync(file)) return
    let settings: unknown
    try {
      settings = JSON.parse(readFileSync(file, 'utf8'))
    } catch (error) {
      this.error(`${SETTINGS}: ${(error as Error).message}`)
    }
    if (settings?.constructor !== Object) this.error(`${SETTINGS} holds no JSON object`)
  },
}

/** The mini-game is built after the app, in a folder beside it. The two share no code files. */
const mini = {
  consumer: 'client' as const,
  build: { assetsDir: 'mini', emptyOutDir: false, rolldownOptions: { input: MINI } },
}

/**
 * Files that are needed together are built into one, with everything that they import, because on a slow line a request
 * costs more than twenty kilobytes. All others are loaded when they are first opened.
 */
const PARCELS = {
  config: /\/assets\/config\//,
  hall: /\/assets\/hall(App|Base)?\/fui\/|\/src\/(activities\/(index|mini)|hall\/.*(-scene|popup-loader))\.ts/,
  'dress-up': /\/assets\/dressUp\//,
  table: /\/assets\/game218\/.*\.ts|\/src\/game218\/table\/register/,
}
const groups = [
  { name: 'app', tags: ['$initial' as const] },
  ...Object.entries(PARCELS).map(([name, test]) => ({ name, test })),
]

/** The version of the app's own data. By it the app knows whether they are newer than those of the last hot update. */
function dataVersion(): string {
  const folder = join(import.meta.dirname, 'assets')
  const sum = createHash('md5')
  for (const path of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort())
    if (/\.(json|txt)$/.test(path)) sum.update(path).update(readFileSync(join(folder, path)))
  return sum.digest('hex')
}

export default defineConfig(({ command }) => ({
  define: { 'import.meta.env.DATA_VERSION': JSON.stringify(dataVersion()) },
  plugins: [miniPage, settingsCheck, agreementPages],
  build: { target: 'es2022', chunkSizeWarningLimit: 1500, rolldownOptions: { output: { codeSplitting: { groups } } } },
  ...(command === 'build' && { builder: {}, environments: { client: {}, mini } }),
  server: { ...page, fs: { deny } },
  preview: page,
  test: {
    include: ['{src,server,tests,assets}/**/*.test.ts'],
    exclude: ['tests/browser/**', 'node_modules/**'],
  },
}))
