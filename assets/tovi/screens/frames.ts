import type { ComponentDef, PartDef } from '../../../src/platform/ui/package'
import {
  box,
  type Children,
  type ComponentOptions,
  closeButton,
  color,
  component,
  type DialogOptions,
  dialog,
  heading,
  icon,
  loader,
  motion,
  type PartOptions,
  part,
  picture,
  plate,
  screen,
  text,
  type,
  veil,
  widthOf,
} from '../../kit'

/** Lets a small button be touched well beside its picture. */
export function roomy(button: PartDef, by = 40): PartDef {
  const src = button.src as ComponentDef
  const area = box({ name: 'area', x: -by, y: -by, w: src.w + 2 * by, h: src.h + 2 * by })
  return { ...button, src: { ...src, children: [area, ...src.children] } }
}

/** A window over whatever is there. It rises a little when it opens. */
export const overlay = (w: number, h: number, options: DialogOptions): ComponentDef =>
  component(screen.w, screen.h, {
    children: [
      veil(),
      part('window', dialog(w, h, options), { x: (screen.w - w) / 2, y: (screen.h - h) / 2, pivot: [0.5, 0.5] }),
    ],
    transitions: {
      open: {
        auto: true,
        steps: [
          { target: 'veil', from: { alpha: 0 }, to: { alpha: 1 }, for: motion.windowOut },
          {
            target: 'window',
            from: { alpha: 0, scale: 0.92 },
            to: { alpha: 1, scale: 1 },
            for: motion.windowIn,
            ease: 'backOut',
          },
        ],
      },
    },
  })

/** The landscape with the game's name on the moon: one picture, so that they stay together in every window. */
export const loginScene = component(2048, 768, {
  children: [
    picture('kit/art/scene/login.svg', { w: 2048, h: 768 }),
    picture('kit/art/wordmark-dark.svg', { x: 551, y: 216, w: 330, h: 151 }),
    picture('kit/art/rabbit.svg', { x: 871, y: 528, w: 118, h: 118 }),
  ],
})

interface PanelOptions extends ComponentOptions {
  title: string
  w?: number
  h: number
  close?: string | false
  /** The name of the arrow that leads to the screen before; the controller "back" can hide it. */
  back?: string
  service?: boolean
}

export const panelWidth = 502
/** Fields and buttons leave this much free on both sides. */
export const margin = 44
export const inner = panelWidth - 2 * margin

/** A lacquer panel beside the moon; what is behind the screen neither shows nor takes touches. */
export function scenePanel(options: PanelOptions): ComponentDef {
  const { title, w = panelWidth, h, close = 'close_btn', back, service = true, children, ...rest } = options
  return component(screen.w, screen.h, {
    children: [
      box({ name: 'back', fill: color.night, w: screen.w, h: screen.h }),
      loader('scene', { url: 'ui://tovi/LoginScene', fit: 'cover', touchable: false, w: screen.w, h: screen.h }),
      service && serviceButton(),
      part(
        'window',
        component(w, h, {
          opaque: true,
          ...rest,
          children: [
            plate({ w, h }),
            heading(title, { w }),
            children,
            back && roomy(arrow(back, { x: 24, y: 20, pages: { back: ['shown'] } })),
            close && roomy(closeButton(close, { x: w - 38, y: -14 })),
          ],
        }),
        { x: screen.w - 62 - w, y: (screen.h - h) / 2 },
      ),
    ],
  })
}

const pressed = { on: { button: { down: { alpha: 0.55 } } }, glide: motion.press }

const arrow = (name: string, place: PartOptions): PartDef =>
  part(
    name,
    component(44, 44, {
      as: 'button',
      controllers: { button: ['up', 'down'] },
      children: [icon('back', { x: 4, y: 4, size: 36, ...pressed })],
    }),
    place,
  )

/** Stays in the corner of the window, however wide that is. */
const serviceButton = (): PartDef => ({
  ...roomy(
    part(
      'service_btn',
      component(76, 28, {
        as: 'button',
        controllers: { button: ['up', 'down'] },
        children: [
          icon('head', { size: 28, ...pressed }),
          text('title', { text: '客服', x: 36, w: 40, h: 28, size: type.body, ...pressed }),
        ],
      }),
      { x: 26, y: 22 },
    ),
    20,
  ),
  relations: [{ to: 'back', sides: ['left-left', 'top-top'] }],
})

/** Words that can be pressed, as wide as they are. */
export const link = (
  name: string,
  words: string,
  { bold = false, size = type.body, by = 8, ...place }: PartOptions & { bold?: boolean; size?: number; by?: number },
): PartDef => {
  const w = widthOf(words, size)
  return roomy(
    part(
      name,
      component(w, 30, {
        as: 'button',
        controllers: { button: ['up', 'down'] },
        children: [text('title', { text: words, w, h: 30, size, bold, align: 'center', ...pressed })],
      }),
      place,
    ),
    by,
  )
}

/** Running text with links in it: a word that can be pressed stands with its name. */
export function linkedText(lines: (string | [name: string, words: string])[][], more: PartOptions = {}): Children {
  return lines.map((line, row) => {
    let x = more.x ?? 0
    const y = (more.y ?? 0) + row * 30
    return line.map((piece) => {
      const at = { ...more, x, y }
      const words = typeof piece === 'string' ? piece : piece[1]
      x += widthOf(words, type.body)
      return typeof piece === 'string'
        ? text('', { text: words, h: 30, size: type.body, color: color.second, ...at, touchable: false })
        : link(piece[0], words, { bold: true, by: 4, ...at })
    })
  })
}
