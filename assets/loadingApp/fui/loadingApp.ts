/*
 * Defines the loading and login screen with its scenery, and the dialog that asks for consent.
 * `loadingScreen` is shared with the package loadingMini; each caller brings its own line of
 * versions and its own children. The controller "loading" decides what shows: the rabbit in the
 * scenery and the login panel on the page "login", the progress bar and its tip on "loading".
 * Scene, title and rabbit are separate layers of equal size, so they stay aligned when a window
 * crops them.
 */
import type { ComponentDef, RelationDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  type Children,
  closeButton,
  color,
  component,
  flat,
  heading,
  icon,
  inner,
  label,
  link,
  linkedText,
  loader,
  margin,
  motion,
  panelWidth,
  part,
  picture,
  plate,
  progressBar,
  roomy,
  scenery,
  screen,
  stretched,
  text,
  tick,
  type,
  uiPackage,
} from '../../kit'

/**
 * Keeps things at their distance from the middle and the lower edge when the window grows.
 */
const atFoot: RelationDef[] = [{ sides: ['center-center', 'bottom-bottom'] }]

/** Gives all `children` the same relations, and shows them only on these pages of the controller "loading". */
const standing = (pages: string[], relations: RelationDef[], children: Children) =>
  flat(children).map((child) => ({ ...child, relations, pages: { loading: pages } }))

/** A component as large as the landscape, so that its children keep their places in the landscape in every window. */
const onScene = (children: Children) => component(scenery.w, scenery.h, { children })

/**
 * All layers must go through here with the same fit and the same `keep`, or the title and the
 * rabbit would drift away from the landscape behind them. `keep` holds the moon's edges, counted
 * in landscape pixels. `more` is spread last, so it can replace any of the defaults.
 */
const overScene = (url: string, more = {}) =>
  loader('', {
    url,
    fit: 'cover',
    keep: scenery.moon.login,
    touchable: false,
    w: screen.w,
    h: screen.h,
    relations: stretched,
    ...more,
  })

/**
 * Counted from the right edge of the drawn screen: x is 1364 - 62 - 502 = 800. With the margin of
 * 44, fields begin at 844 and, being 414 wide, end at 1258.
 */
const panel = { x: screen.w - 62 - panelWidth, y: 196, h: 376 }
const left = panel.x + margin

/**
 * The parts lie directly on the screen, not in a component of their own, so each one adds the
 * panel's position itself. `standing` later gives all of them the same relations, which keeps them
 * together. The first box draws nothing; it makes the panel's area available by name.
 */
const loginPanel: Children = [
  box({ name: 'panel', x: panel.x, y: panel.y, w: panelWidth, h: panel.h }),
  plate({ ...panel, w: panelWidth }),
  heading('欢迎来到翻簇', { ...panel, w: panelWidth }),
  button('btn_login', '登录', { x: left, y: panel.y + 110, w: inner, h: 76, size: type.title }),
  tick('btn_check', '我已阅读并同意', { x: left, y: panel.y + 218, color: color.second }),
  linkedText([[['btn_agree', '用户服务协议']]], { x: left + 200, y: panel.y + 220 }),
  linkedText([['和', ['btn_privacy', '隐私政策']]], { x: left + 46, y: panel.y + 250 }),
  link('btn_age', '适龄提示', { x: panel.x + 141, y: panel.y + 302, by: 12 }),
  link('btn_repair', '修复游戏', { x: panel.x + 281, y: panel.y + 302, by: 12 }),
]

// The loading bar, on which a rabbit runs along with the progress.

const bar = { w: 760, y: 640 }

/**
 * The negative scale mirrors the picture, and the pivot in its middle makes it turn over on the
 * spot. One jump goes 12 pixels up in 0.22 seconds and the same way back, then `times: -1` starts
 * it again without end.
 */
const rabbit = component(72, 72, {
  children: picture('kit/art/rabbit-cut.svg', {
    name: 'rabbit',
    w: 72,
    h: 72,
    color: color.rice,
    pivot: [0.5, 0.5],
    scale: [-1, 1],
  }),
  transitions: {
    run: {
      auto: true,
      times: -1,
      steps: [{ target: 'rabbit', from: { y: 0 }, to: { y: -12 }, for: 0.22, ease: 'sineOut', repeat: 1, yoyo: true }],
    },
  },
})

const bareBar = progressBar(bar.w, 26, '')
/**
 * Adds the rabbit to a copy of the plain bar. Its left edge is tied to the right edge of the child
 * 'bar', so it runs along as that child grows. At the full 760 pixels it stands at x 720 and
 * reaches 32 pixels beyond the end. `children` must come after the spread, which would otherwise
 * put the plain list back.
 */
const loadingBar: ComponentDef = {
  ...bareBar,
  children: [
    ...bareBar.children,
    part('eff_tuowei', rabbit, {
      x: bar.w - 40,
      y: -66,
      touchable: false,
      relations: [{ to: 'bar', sides: ['left-right'] }],
    }),
  ],
}

const serviceButton = component(76, 28, {
  as: 'button',
  controllers: { button: ['up', 'down'] },
  children: [
    icon('head', { size: 28, on: { button: { down: { alpha: 0.55 } } }, glide: motion.press }),
    text('title', { text: '客服', x: 36, w: 46, h: 28, size: type.body }),
  ],
})

/**
 * `{age=18}` is a variable with a value written in, which is why the text that shows this sentence
 * sets `vars`.
 */
const AGE = '本网络游戏适合年满{age=18}周岁的用户使用'

/**
 * `versions` may contain variables in braces. `own` lies above the scenery and below the progress
 * bar, and gets no pages or relations here: a caller who wants its children on one page only must
 * wrap them in `standing`, as the login panel is. The names in `pages` must match those of the
 * controller "loading".
 */
export const loadingScreen = (versions: string, own: Children) =>
  component(screen.w, screen.h, {
    controllers: { loading: ['login', 'loading'], channel: ['release', 'xiaomi'] },
    children: [
      overScene('ui://loadingApp/Scene', { name: 'bg' }),
      overScene('ui://loadingApp/Title'),
      overScene('ui://loadingApp/Rabbit', { pages: { loading: ['login'] } }),
      roomy(part('btn_service', serviceButton, { x: 26, y: 22 }), 20),
      text('txt_ver', {
        text: versions,
        vars: true,
        x: screen.w - 26 - 480,
        y: 22,
        w: 480,
        h: 28,
        size: type.tag,
        align: 'right',
        color: 'rgba(191,207,196,.7)',
        relations: [{ sides: ['right-right'] }],
      }),

      own,
      standing(['loading'], atFoot, [
        part('progressbar', loadingBar, { x: (screen.w - bar.w) / 2, y: bar.y }),
        text('txt_loadingtip', {
          text: '正在检查更新...',
          x: (screen.w - bar.w) / 2,
          y: bar.y + 34,
          w: bar.w,
          h: 30,
          align: 'center',
        }),
      ]),
      text('txt_info', {
        text: `${AGE}。适度游戏益脑，沉迷游戏伤身，合理安排时间，享受健康生活。`,
        vars: true,
        y: screen.h - 46,
        w: screen.w,
        h: 26,
        size: type.tag,
        align: 'center',
        color: color.second,
        relations: [{ sides: ['width', 'bottom-bottom'] }],
      }),
    ],
  })

/** The width of the dialog that asks for consent to the agreements. */

const dialogWidth = 680

/**
 * Scene, Title and Rabbit are fetched by address in `loadingScreen`, so renaming one breaks the
 * screen of loadingMini too. In the dialog each agreement is linked twice, and the digits at the
 * end of the names keep the links apart.
 */
export default uiPackage('loadingApp', {
  Scene: onScene(picture('kit/art/scene/login.svg', { w: scenery.w, h: scenery.h })),
  Title: onScene(picture('kit/art/wordmark-dark.svg', { x: 551, y: 216, w: 330, h: 151 })),
  Rabbit: onScene(picture('kit/art/rabbit.svg', scenery.rabbit)),

  Main: loadingScreen(
    '版本 {AppVersion}  资源 {ResVersion}{Patch}  内容 {ConfigVersion}',
    standing(['login'], atFoot, loginPanel),
  ),

  /** The dialog that asks for consent. Its name is misspelled because the app asks for it like that. */
  ProtocolCompt: component(dialogWidth, 440, {
    opaque: true,
    children: [
      part(
        'comp_bg',
        component(dialogWidth, 440, {
          children: [
            plate({ w: dialogWidth, h: 440 }),
            heading('用户协议与隐私政策', { w: dialogWidth }),
            closeButton('btn_close', { x: dialogWidth - 38, y: -14 }),
          ],
        }),
      ),
      label('欢迎来到翻簇！', { x: 60, y: 104, h: 30, bold: true }),
      linkedText(
        [
          ['在您登录前，请阅读', ['btn_agreement1', '《用户服务协议》'], '和', ['btn_privacy1', '《隐私政策》'], '，'],
          ['了解您的权利，以及我们如何收集、使用和保护您的信息。'],
          [],
          ['点击“同意”，即表示您已阅读并同意', ['btn_agreement2', '《用户服务协议》'], '和'],
          [['btn_privacy2', '《隐私政策》'], '。不同意时，您将无法登录游戏。'],
        ],
        { x: 60, y: 142 },
      ),
      button('btn_refuse', '不同意', { x: 110, y: 332, w: 220, h: 68, kind: 'quiet' }),
      button('btn_agree', '同意', { x: 350, y: 332, w: 220, h: 68 }),
    ],
  }),
})
