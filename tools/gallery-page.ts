/*
 * Starts the platform without the rest of the app, loads the packages and puts one component at a
 * time on stage. Opened by hand, the page adds a menu, a choice for each controller and buttons
 * for the transitions. With bare it shows no component until a command calls prepare, which
 * doesn't wait for the setup, so the command has to await list first. Packages that fail to load
 * are gathered in faults and don't stop the others.
 */
import { loadNumerals } from '../assets/kit/font'
import { useClock } from '../src/platform/base/clock'
import { HandClock } from '../src/platform/base/hand-clock'
import { mountPage } from '../src/platform/dom/page'
import { pictureUrl, useAssets } from '../src/platform/engine/assets'
import type { Node } from '../src/platform/engine/node'
import { DESIGN, STAGE_EVENT, stage } from '../src/platform/engine/stage'
import { bundledAssets } from '../src/platform/host/bundled-assets'
import { pageClock } from '../src/platform/host/page-clock'
import { connectRuntime } from '../src/platform/host/runtime'
import type { UiComponent } from '../src/platform/ui/component'
import { addPackage, createObject } from '../src/platform/ui/factory'
import { UiList } from '../src/platform/ui/list'
import type { PackageDef } from '../src/platform/ui/package'
import { ensureUiRoot } from '../src/platform/ui/root'

/** Shows the components of all packages: gallery.html?package=common&component=AlertComp&pages=c_state:two */

const query = new URLSearchParams(location.search)
/** For pictures: nothing around the component, and a clock that runs only when asked. */
const bare = query.has('bare')
const hand = bare ? new HandClock() : null

/**
 * Each value is a function that imports its file only when called, so a file that throws while
 * loading is caught in loadPackages and ends up in faults.
 */
const sources = import.meta.glob<PackageDef>('/assets/*/fui/*.ts', { import: 'default' })
const packages = new Map<string, PackageDef>()
const faults: string[] = []

async function loadPackages(): Promise<void> {
  const load = async ([path, read]: [string, () => Promise<PackageDef>]) => {
    try {
      const pack = addPackage(await read())
      packages.set(pack.name, pack)
    } catch (error) {
      faults.push(`${path} does not load: ${error}`)
    }
  }
  await Promise.all(Object.entries(sources).map(load))
}

const componentsOf = (pack: PackageDef) =>
  Object.entries(pack.items).flatMap(([name, item]) => (item.type === 'component' ? [name] : []))

/** Lists that code would fill get a few empty items. */
function fillLists(component: UiComponent): void {
  // A list is filled before the walk goes into it, so that the walk finds the new items too. Lists
  // that have items already, or no itemSource, stay as they are.
  for (const child of component.children) {
    if (child instanceof UiList && child.numItems === 0 && child.itemSource) child.numItems = 4
    if ('getController' in child) fillLists(child as UiComponent)
  }
}

interface Shown {
  x: number
  y: number
  width: number
  height: number
}

/** Puts one component on stage and tells where it stands in the window. `pages` reads "c_state:two,mode:1". */
function show(pack: string, name: string, pages = ''): Shown {
  const root = ensureUiRoot()
  // Clearing the root first keeps the shown component its only child, and fillPages relies on that
  // when it takes children[0].
  root.removeChildren(true)
  const component = createObject(pack, name)
  const { width, height } = root
  // What is as large as the design is a screen and fills the window.
  if (component.width >= DESIGN.width && component.height >= DESIGN.height) component.setSize(width, height)
  // Shrinks what is too large but never enlarges. A component of 2000 by 500 in a root of 1000 by
  // 500 gets the scale 0.5 and stands at 0, 125.
  const scale = Math.min(1, width / component.width, height / component.height)
  // With the pivot in the corner, the position below is that of the top left corner, whatever the
  // scale.
  component.setPivot(0, 0)
  component.setScale(scale)
  component.setPosition((width - component.width * scale) / 2, (height - component.height * scale) / 2)
  // Without pages there is still one round, with no controller name, so a controller that isn't
  // found is an error only if a name was given.
  for (const [controller = '', page = ''] of pages.split(',').map((each) => each.split(':'))) {
    const found = component.getController(controller)
    if (controller && !found) throw new Error(`${pack}/${name} has no controller "${controller}"`)
    // A name goes before a number: -1 means that the page was found by name. In "mode:1" the 1 is
    // an index only if no page is called "1".
    const index = found?.hasPage(page) ? -1 : Number(page)
    if (found) found.select(index < 0 ? page : index)
    // A word that names no page becomes NaN, which equals no index, so it is reported here.
    if (found && found.selectedPage !== page && found.selectedIndex !== index)
      throw new Error(`controller "${controller}" has no page "${page}"`)
  }
  fillLists(component)
  root.addChild(component)
  // Both corners are converted, so the size that is returned includes the scale and isn't the
  // component's own.
  const corner = component.localToGlobal()
  const end = component.localToGlobal(component.width, component.height)
  return { x: corner.x, y: corner.y, width: end.x - corner.x, height: end.y - corner.y }
}

/** What the visible nodes show, by address. */
function pictureSources(node: Node, found = new Set<string>()): Set<string> {
  const { visual } = node
  if (visual?.kind === 'picture') found.add(visual.src)
  if (visual?.kind === 'box' && visual.style.edge) found.add(visual.style.edge.src)
  // A hidden child is left out with everything below it, so its pictures are neither awaited nor
  // reported as missing.
  for (const child of node.children) if (child.visible) pictureSources(child, found)
  return found
}

/**
 * Keeps the promise and not the result, so a picture used by several components is requested once.
 * A failure is remembered as well.
 */
const loads = new Map<string, Promise<boolean>>()

function load(src: string): Promise<boolean> {
  const image = new Image()
  image.src = pictureUrl(src)
  // A failure becomes false instead of a rejection, so that one missing picture doesn't end the
  // wait for the others.
  return image.decode().then(
    () => true,
    () => false,
  )
}

/** Waits for the pictures on stage and tells which are missing. */
async function missingPictures(): Promise<string[]> {
  const sources = [...pictureSources(stage.root)].filter((src) => src)
  const found = await Promise.all(
    sources.map((src) => {
      if (!loads.has(src)) loads.set(src, load(src))
      return loads.get(src)
    }),
  )
  // The results stand in the order of the sources, which is why the index pairs them.
  return sources.filter((_, i) => !found[i]).map((src) => src.slice(0, 100))
}

/** For the command: everything about one component's picture in one call. */
async function prepare(pack: string, name: string, pages?: string): Promise<Shown & { missing: string[] }> {
  const shown = show(pack, name, pages)
  // What plays by itself has come to rest or is well on its way.
  hand?.advance(1000)
  // The pictures are gathered after the clock has moved, so those that appear in that time are
  // included.
  const missing = await missingPictures()
  // The first callback runs before a frame is painted and the second after it, so the component is
  // drawn when the caller goes on. These are the browser's own frames, which come even while the
  // hand clock stands still.
  await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
  return { ...shown, missing }
}

function fillMenu(): void {
  const [wanted, component] = [query.get('package'), query.get('component')]
  const menu = document.querySelector('nav')!
  for (const pack of [...packages.values()].sort((a, b) => a.name.localeCompare(b.name))) {
    const box = document.createElement('details')
    box.open = pack.name === wanted
    const title = document.createElement('summary')
    title.textContent = pack.name
    box.append(title)
    for (const name of componentsOf(pack)) {
      const link = document.createElement('a')
      // The link replaces the whole query, so the pages chosen for the last component aren't
      // carried over.
      link.href = `?${new URLSearchParams({ package: pack.name, component: name })}`
      link.textContent = name
      if (pack.name === wanted && name === component) link.ariaCurrent = 'true'
      box.append(link)
    }
    menu.append(box)
  }
}

/** A choice for each controller of the component that is shown. */
function fillPages(): void {
  const component = ensureUiRoot().children[0] as UiComponent
  const bar = document.querySelector('#pages')!
  for (const controller of component.controllers) {
    const choice = document.createElement('select')
    // The options keep the order of the controller's pages, so an index means the same on both
    // sides.
    choice.append(...controller.pages.map((page) => new Option(page)))
    choice.selectedIndex = controller.selectedIndex
    choice.onchange = () => {
      controller.selectedIndex = choice.selectedIndex
    }
    const label = document.createElement('label')
    label.append(`${controller.name} `, choice)
    bar.append(label)
  }
  for (const name of component.transitionNames) {
    const play = document.createElement('button')
    play.textContent = `▶ ${name}`
    play.onclick = () => component.play(name)
    bar.append(play)
  }
}

/** The whole design is in sight, and what is left over shows more of the screen. */
function fitStage(): void {
  const { width, height } = stage.windowSize
  stage.fit = width / height < DESIGN.width / DESIGN.height ? 'width' : 'height'
}

async function open(): Promise<void> {
  document.body.classList.toggle('bare', bare)
  useClock(hand ?? pageClock())
  connectRuntime()
  useAssets(bundledAssets)
  await Promise.all([loadNumerals(), loadPackages()])
  mountPage(stage.root, document.querySelector<HTMLElement>('#stage')!)
  fitStage()
  stage.on(STAGE_EVENT.resize, fitStage)
  stage.start()
  // A bare page gets no menu and no text of faults; the command reads the faults through list.
  if (bare) return
  fillMenu()
  const [pack, component] = [query.get('package'), query.get('component')]
  // The menu is filled by now, so after a wrong name in the address the faults are shown and
  // another component can still be chosen.
  try {
    if (pack && component) {
      show(pack, component, query.get('pages') ?? '')
      fillPages()
    }
  } catch (error) {
    faults.push(String(error))
  }
  document.querySelector('#faults')!.textContent = faults.join('\n')
}

/**
 * Not awaited here, so window.gallery is there at once, even while the packages are still loading.
 */
const ready = open()
Object.assign(window, {
  gallery: {
    prepare,
    async list() {
      await ready
      const names = [...packages.values()].flatMap((pack) => componentsOf(pack).map((name) => [pack.name, name]))
      return { names, faults }
    },
  },
})
