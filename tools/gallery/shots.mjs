import { join } from 'node:path'
import { launchChromium } from '../chromium.mjs'

const PAGES = 3
const USUAL_SIZE = '1364x768'
const PATIENCE = 90_000

const reasonOf = (error) => error.message.replace(/^page\.evaluate: /, '').split('\n    at ')[0]

/** A page of the gallery, and what went wrong in it. */
class Tab {
  faults = []
  /** The window's size when the page was loaded, '' if the page must be loaded again. */
  size = ''

  constructor(page, address) {
    Object.assign(this, { page, address })
    page.on('pageerror', (error) => this.faults.push(error.stack ?? error.message))
    page.on('console', (line) => {
      if (line.type() === 'error') this.faults.push(`${line.text()} ${line.location().url}`)
    })
  }

  async load(size) {
    if (size === this.size) return
    const [width, height] = size.split('x').map(Number)
    await this.page.setViewportSize({ width, height })
    await this.page.goto(this.address)
    this.size = size
  }

  /** Reads or calls a member of the page's `Subject`. */
  ask(name, ...values) {
    const answer = this.page.evaluate(
      async ([name, values]) => {
        const member = (await window.gallery)[name]
        return typeof member === 'function' ? member(...values) : member
      },
      [name, values],
    )
    const late = new Promise((_, fail) => setTimeout(fail, PATIENCE, new Error('it never came to an end')).unref())
    return Promise.race([answer, late])
  }

  /** Does the work and gives the errors that happened. */
  async attempt(work) {
    this.faults = []
    await work().catch((error) => this.faults.unshift(reasonOf(error)))
    return this.faults
  }
}

/** Takes the pictures. Wishes are "group", "group/name" or "group/name@controller:page". True if nothing went wrong. */
export async function takeShots({ address, subject, wishes, sizes, folder }) {
  const browser = await launchChromium()
  const context = await browser.newContext({ locale: 'zh-CN', timezoneId: 'Asia/Shanghai' })
  const openTab = async () => new Tab(await context.newPage(), `${address}?bare=${subject}`)
  let good = 0
  let failed = 0
  const fail = (what, faults) => {
    failed++
    console.log(`FAIL ${what}: ${faults.join('\n').replaceAll(new URL(address).origin, '')}`)
  }

  async function choose(tab) {
    const chosen = []
    let groups = []
    const faults = await tab.attempt(async () => {
      await tab.load(sizes[0])
      groups = await tab.ask('groups')
    })
    if (groups.length === 0) fail(subject, faults)
    for (const wish of wishes.length > 0 && groups.length > 0 ? wishes : groups) {
      const [, group, name, pages = ''] = /^([^/@]*)(?:\/([^@]+))?(?:@(.*))?/.exec(wish)
      const faults = await tab.attempt(async () => {
        for (const each of name ? [name] : await tab.ask('list', group)) chosen.push({ group, name: each, pages })
      })
      if (faults.length > 0) fail(wish, faults)
    }
    return sizes.flatMap((size) => chosen.map((each) => ({ ...each, size })))
  }

  /** Takes a picture also after an error, because it often shows the reason. */
  async function shoot(tab, { group, name, pages, size }) {
    const file = [name, pages.replaceAll(':', '='), size === USUAL_SIZE ? '' : size].filter((part) => part).join('@')
    const faults = await tab.attempt(async () => {
      await tab.load(size)
      // A world can play only one scene, so the page must be loaded again for the next.
      if (subject === 'scenes') tab.size = ''
      const { area, faults } = await tab.ask('prepare', group, name, pages)
      tab.faults.push(...faults)
      await tab.page.screenshot({ path: join(folder, group, `${file}.png`), clip: area })
    })
    if (faults.length > 0) fail(`${group}/${file}`, faults)
    else good++
  }

  const first = await openTab()
  const jobs = await choose(first)
  const work = async (tab) => {
    for (let job = jobs.shift(); job; job = jobs.shift()) await shoot(tab, job)
  }
  const tabs = Math.min(PAGES, Math.ceil(jobs.length / (subject === 'scenes' ? 2 : 8)))
  await Promise.all([work(first), ...Array.from({ length: tabs - 1 }, () => openTab().then(work))])
  await browser.close()
  console.log(`${good} good, ${failed} failed: ${folder}`)
  return failed === 0
}
