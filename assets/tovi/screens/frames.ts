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
  panelWidth,
  part,
  picture,
  plate,
  pressed,
  radius,
  roomy,
  scenery,
  screen,
  text,
  type,
  veil,
} from '../../kit'

/** A window that lies over the current screen. It grows a little when it opens. */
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
export const loginScene = component(scenery.w, scenery.h, {
  children: [
    picture('kit/art/scene/login.svg', { w: scenery.w, h: scenery.h }),
    picture('kit/art/wordmark-dark.svg', { x: 551, y: 216, w: 330, h: 151 }),
    picture('kit/art/rabbit.svg', scenery.rabbit),
  ],
})

/** The portrait of an account. The device knows none of the players' own pictures, so it is always the same. */
export const face = ({ x, y, size }: { x: number; y: number; size: number }): Children => [
  box({ x, y, w: size, h: size, radius: radius.pill, fill: color.rice }),
  picture('tovi/art/user.svg', { x: x + size / 6, y: y + size / 6, w: size / 1.5, h: size / 1.5, color: color.felt }),
]

interface PanelOptions extends ComponentOptions {
  title: string
  w?: number
  h: number
  close?: string | false
  /** The name of the arrow that leads to the previous screen. The page "hidden" of the controller "back" hides it. */
  back?: string
  service?: boolean
  /** Takes the place of the usual title bar. */
  head?: Children
}

/**
 * The title of a panel, with its buttons. The arrow lies above the close button, because the back key presses the
 * topmost button and should go back only one step.
 */
export const titleBar = ({
  title,
  w,
  close,
  back,
}: Pick<PanelOptions, 'title' | 'close' | 'back'> & { w: number }): Children => [
  heading(title, { w }),
  close && roomy(closeButton(close, { x: w - 38, y: -14 })),
  back && roomy(arrow(back, { x: 24, y: 20, pages: { back: ['shown'] } })),
]

/** A whole screen: the landscape with the moon, and beside the moon a dark brown panel for `children`. */
export function scenePanel(options: PanelOptions): ComponentDef {
  const { title, w = panelWidth, h, close = 'close_btn', back, service = true, head, children, ...rest } = options
  return component(screen.w, screen.h, {
    children: [
      box({ name: 'back', fill: color.night, w: screen.w, h: screen.h }),
      loader('scene', {
        url: 'ui://tovi/LoginScene',
        fit: 'cover',
        keep: scenery.moon.login,
        touchable: false,
        w: screen.w,
        h: screen.h,
      }),
      service && serviceButton(),
      part(
        'window',
        component(w, h, {
          opaque: true,
          ...rest,
          children: [plate({ w, h }), children, head ?? titleBar({ title, w, close, back })],
        }),
        {
          x: screen.w - 62 - w,
          y: (screen.h - h) / 2,
          // In a high window the game's name is larger, and the panel must stand below it.
          relations: [{ to: 'back', sides: ['bottom-bottom'] }],
        },
      ),
    ],
  })
}

const arrow = (name: string, place: PartOptions): PartDef =>
  part(
    name,
    component(44, 44, {
      as: 'button',
      button: { label: '返回' },
      controllers: { button: ['up', 'down'] },
      children: [icon('back', { x: 4, y: 4, size: 36, ...pressed })],
    }),
    place,
  )

/** The button for customer service. It stays in the corner of the window, however wide that is. */
const serviceButton = (): PartDef => ({
  ...roomy(
    part(
      'service_btn',
      component(76, 28, {
        as: 'button',
        controllers: { button: ['up', 'down'] },
        children: [
          icon('head', { size: 28, ...pressed }),
          text('title', { text: '客服', x: 36, w: 46, h: 28, size: type.body, ...pressed }),
        ],
      }),
      { x: 26, y: 22 },
    ),
    20,
  ),
  relations: [{ to: 'back', sides: ['left-left', 'top-top'] }],
})
