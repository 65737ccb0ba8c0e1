/*
 * Makes each page from its text with one function. The development server calls it on every
 * request, so a changed text shows after a reload, while the build emits the same pages as files
 * under the same paths.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** The app shows these documents both as texts of its own and as web pages. The pages are made from the texts. */
const DOCUMENTS = { 'pages/privacy-policy.html': 'privacy', 'pages/user-agreement.html': 'useragreement' }

function pageOf(document: string): string {
  const text = readFileSync(join(import.meta.dirname, `../assets/resources/protocol/${document}.txt`), 'utf8')
  // The ampersand is escaped first, or the one in &lt; would be escaped again. The first line
  // becomes both title and heading.
  const [title, ...lines] = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').split(/\r?\n/)
  return `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <link rel="stylesheet" href="pages.css" />
  <title>${title}</title>
  <h1>${title}</h1>
  <pre>${lines.join('\n').replace(/^[一二三四五六七八九十]+、/gm, '\n$&')}</pre>
</html>
`
}

export const agreementPages: Plugin = {
  name: 'agreement pages',
  configureServer({ middlewares }) {
    for (const [path, document] of Object.entries(DOCUMENTS))
      middlewares.use(`/${path}`, (_, answer) => answer.setHeader('Content-Type', 'text/html').end(pageOf(document)))
  },
  generateBundle() {
    for (const [fileName, document] of Object.entries(DOCUMENTS))
      this.emitFile({ type: 'asset', fileName, source: pageOf(document) })
  },
}
