import { mountPage } from '../../src/platform/dom/page'
import { Node } from '../../src/platform/engine/node'
import { stage } from '../../src/platform/engine/stage'
import { buildComponent } from '../../src/platform/ui/factory'
import type { UiList } from '../../src/platform/ui/list'
import type { ComponentDef } from '../../src/platform/ui/package'
import { ensureUiRoot } from '../../src/platform/ui/root'
import type { UiText } from '../../src/platform/ui/text'

const button: ComponentDef = {
  type: 'component',
  as: 'button',
  w: 148,
  h: 64,
  children: [
    { kind: 'box', w: 148, h: 64, style: { fill: '#1F5D55', radius: 16 } },
    { kind: 'text', name: 'title', w: 148, h: 64, text: '', style: { size: 28, align: 'center', valign: 'middle' } },
  ],
}

const field = { kind: 'input', w: 300, h: 64, style: { size: 24 } } as const

const screen = buildComponent({
  type: 'component',
  w: 1364,
  h: 768,
  children: [
    { kind: 'component', src: button, title: '提示', x: 40, y: 40, name: 'hint' },
    { kind: 'component', src: button, title: '盖住', x: 600, y: 40, name: 'covered_button' },
    { kind: 'text', name: 'state', text: '等待', x: 40, y: 130, style: { size: 24 } },
    { ...field, name: 'nick', prompt: '昵称', x: 40, y: 200, maxLength: 6 },
    { ...field, name: 'age', prompt: '年龄', x: 40, y: 300, restrict: '0-9' },
    { ...field, name: 'secret', prompt: '密码', x: 40, y: 400, password: true },
    { ...field, name: 'covered', prompt: '房间号', x: 600, y: 200 },
    { kind: 'box', name: 'veil', x: 560, y: 0, w: 400, h: 300, style: { fill: 'rgba(4,15,17,.5)' } },
    {
      kind: 'text',
      name: 'rich',
      markup: true,
      text: '请阅读[url=rules]规则[/url]',
      x: 40,
      y: 500,
      style: { size: 24 },
    },
    {
      kind: 'list',
      name: 'rooms',
      x: 1000,
      y: 40,
      w: 200,
      h: 300,
      scroll: 'vertical',
      item: button,
      items: Array.from({ length: 20 }, (_, index) => ({ title: `房间${index + 1}` })),
    },
    { kind: 'component', src: button, title: '开窗', x: 600, y: 400, name: 'open' },
  ],
  transitions: { show: { steps: [{ target: 'hint', for: 0.2, from: { alpha: 0 }, to: { alpha: 1 } }] } },
})

const window = buildComponent({
  type: 'component',
  w: 1364,
  h: 768,
  children: [
    { kind: 'box', name: 'veil', w: 1364, h: 768, style: { fill: 'rgba(4,15,17,.86)' } },
    { kind: 'component', src: button, title: '关窗', x: 400, y: 300, name: 'close' },
  ],
})

const say = (text: string) => screen.setText('state', text)
screen.getChild('hint')!.onClick(() => screen.play('show', () => say('已提示')))
screen.getChild('covered_button')!.onClick(() => say('按到了盖住的按钮'))
screen.getChild('nick')!.on('changed', () => say(`你好，${screen.getChild('nick')!.text}`))
screen.getChild<UiText>('rich')!.on('link', (address: string) => say(`打开 ${address}`))
screen.getChild<UiList>('rooms')!.on('itemClick', (item: { title: string }) => say(`进入${item.title}`))
screen.getChild('open')!.onClick(() => ensureUiRoot().addChild(window))
window.getChild('close')!.onClick(() => window.removeFromParent())

stage.fit = 'height'
mountPage(stage.root, document.getElementById('stage')!)
ensureUiRoot().addChild(screen)
const webPage = stage.root.addChild(new Node('web page'))
webPage.setSize(256, 64)
webPage.setPosition(1000, 700)
webPage.visual = { kind: 'web', url: 'about:blank' }
stage.start()
