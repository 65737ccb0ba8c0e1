import { type ClockSource, useClock } from '../../src/platform/base/clock'
import type { Rect } from '../../src/platform/base/geometry'
import { HandClock } from '../../src/platform/base/hand-clock'
import { mountPage } from '../../src/platform/dom/page'
import { useAssets } from '../../src/platform/engine/assets'
import { DESIGN, STAGE_EVENT, stage } from '../../src/platform/engine/stage'
import { bundledAssets } from '../../src/platform/host/bundled-assets'
import { pageClock } from '../../src/platform/host/page-clock'
import { connectRuntime } from '../../src/platform/host/runtime'
import type { UiComponent } from '../../src/platform/ui/component'
import { addPackage, createObject } from '../../src/platform/ui/factory'
import { UiList } from '../../src/platform/ui/list'
import type { PackageDef } from '../../src/platform/ui/package'
import { ensureUiRoot } from '../../src/platform/ui/root'
import { addLink, addSection, element, showFaults } from './menu'
import { awaitPictures } from './pictures'
import type { Subject } from './shot'

/** Pixels around a component that belong to its picture, for shadows and parts that hang over the edge. */
const MARGIN = 24

const sources = import.meta.glob<PackageDef>(['/assets/*/fui/*.ts', '/assets/activities/act*/act*.ts'], {
  import: 'default',
})
const packages = new Map<string, PackageDef>()
/** Why packages couldn't be loaded, by the names of their files. */
const broken = new Map<string, string>()

async function loadPackages(): Promise<void> {
  const load = async ([path, read]: [string, () => Promise<PackageDef>]) => {
    try {
      const pack = addPackage(await read())
      packages.set(pack.name, pack)
    } catch (error) {
      broken.set(path.replace(/^.*\/|\.ts$/g, ''), `${path} does not load: ${error}`)
    }
  }
  await Promise.all(Object.entries(sources).map(load))
}

const componentsOf = (pack: PackageDef) =>
  Object.entries(pack.items).flatMap(([name, item]) => (item.type === 'component' ? [name] : []))

/** Lists that code would fill get a few empty items. */
function fillLists(component: UiComponent): void {
  for (const child of component.children) {
    if (child instanceof UiList && child.numItems === 0 && child.itemSource) child.numItems = 4
    if ('getController' in child) fillLists(child as UiComponent)
  }
}

/** Puts one component on stage and tells where it stands in the window. `pages` reads "c_state:two,mode:1". */
function show(pack: string, name: string, pages = ''): Rect {
  const root = ensureUiRoot()
  root.removeChildren(true)
  const component = createObject(pack, name)
  const { width, height } = root
  // A component that is as large as the design is a screen, so it fills the window.
  if (component.width >= DESIGN.width && component.height >= DESIGN.height) component.setSize(width, height)
  const scale = Math.min(1, width / component.width, height / component.height)
  component.setPivot(0, 0)
  component.setScale(scale)
  component.setPosition((width - component.width * scale) / 2, (height - component.height * scale) / 2)
  for (const [controller = '', page = ''] of pages.split(',').map((each) => each.split(':'))) {
    const found = component.getController(controller)
    if (controller && !found) throw new Error(`${pack}/${name} has no controller "${controller}"`)
    const index = found?.hasPage(page) ? -1 : Number(page)
    if (found) found.select(index < 0 ? page : index)
    if (found && found.selectedPage !== page && found.selectedIndex !== index)
      throw new Error(`controller "${controller}" has no page "${page}"`)
  }
  fillLists(component)
  root.addChild(component)
  const corner = component.localToGlobal()
  const end = component.localToGlobal(component.width, component.height)
  return { x: corner.x, y: corner.y, width: end.x - corner.x, height: end.y - corner.y }
}

/** The part of the window that the picture shows. */
function around({ x, y, width, height }: Rect): Rect {
  const left = Math.max(0, x - MARGIN)
  const top = Math.max(0, y - MARGIN)
  return { x: left, y: top, width: x + width + MARGIN - left, height: y + height + MARGIN - top }
}

/** Adds a choice of pages for each controller of the component, and a button for each of its transitions. */
function fillPages(): void {
  const component = ensureUiRoot().children[0] as UiComponent
  const bar = element('#pages')
  for (const controller of component.controllers) {
    const choice = document.createElement('select')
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

/** Scales the stage so that the whole design is visible. The rest of the window shows more of the screen. */
function fitStage(): void {
  const { width, height } = stage.windowSize
  stage.fit = width / height < DESIGN.width / DESIGN.height ? 'width' : 'height'
}

async function open(clock: ClockSource): Promise<void> {
  useClock(clock)
  connectRuntime()
  useAssets(bundledAssets)
  await loadPackages()
  mountPage(stage.root, element('#stage'))
  fitStage()
  stage.on(STAGE_EVENT.resize, fitStage)
  stage.start()
}

export async function openForPictures(): Promise<Subject & { groups: string[] }> {
  const clock = new HandClock()
  await open(clock)
  return {
    groups: [...packages.keys(), ...broken.keys()],
    async list(name) {
      const pack = packages.get(name)
      if (!pack) throw new Error(broken.get(name) ?? 'no such package')
      return componentsOf(pack)
    },
    async prepare(pack, name, pages) {
      const area = around(show(pack, name, pages))
      // After this time, animations that start by themselves have ended or are well under way.
      clock.advance(1000)
      return { area, faults: await awaitPictures() }
    },
  }
}

export async function use(query: URLSearchParams): Promise<void> {
  await open(pageClock())
  showFaults([...broken.values()])
  const [wanted, shown] = [query.get('package'), query.get('component')]
  for (const pack of [...packages.values()].sort((a, b) => a.name.localeCompare(b.name))) {
    const section = addSection(pack.name, pack.name === wanted)
    for (const component of componentsOf(pack))
      addLink(section, component, { package: pack.name, component }, pack.name === wanted && component === shown)
  }
  if (!wanted || !shown) return
  show(wanted, shown, query.get('pages') ?? '')
  fillPages()
}
