/*
 * Builds the panels for logging in: with a saved account, by phone number, by code, by password,
 * and the choice between several accounts. Each is a `scenePanel` whose children are placed in the
 * window's own coordinates, mostly between `margin` and `margin + inner`. The definitions hold no
 * behaviour: controllers name the states, and `pages` and `on` say what a state shows or changes.
 * Names of parts and of controller pages are therefore a contract with the code that drives these
 * screens.
 */
import type { ComponentDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  color,
  component,
  field,
  icon,
  inner,
  label,
  link,
  linkedText,
  list,
  look,
  margin,
  motion,
  number,
  type Place,
  part,
  picture,
  radius,
  roomy,
  row,
  text,
  tick,
  type,
} from '../../kit'
import { face, scenePanel } from './frames'

/**
 * Each pair is the name of the link and its words, as `linkedText` takes them. `satisfies` checks
 * the pairs but keeps the three keys known, so a mistyped key fails to compile. The consent in
 * `compliance.ts` calls its first link "user_agreement_btn", so the two sets of names are not
 * interchangeable.
 */
const agreements = {
  user: ['user_protocol_btn', '用户服务协议'],
  privacy: ['privacy_btn', '隐私政策'],
  child: ['child_privacy_btn', '儿童隐私政策'],
} satisfies Record<string, [string, string]>

/** A field inside a component of its own, because the screens look for it there. */
const fieldPart = (name: string, y: number, options: Omit<Parameters<typeof field>[1], 'x' | 'y' | 'w'>) =>
  part(name, component(inner, 64, { children: field('input_txt', { x: 0, y: 0, w: inner, ...options }) }), {
    x: margin,
    y,
  })

/**
 * Keeps the main action equally large on the panels that use it. It takes up 76 from `y`, so what
 * follows must start below that: 208 + 76 = 284 on the saved accounts, where the next button
 * begins at 308.
 */
const mainButton = (name: string, title: string, y: number) =>
  button(name, title, { x: margin, y, w: inner, h: 76, size: type.title })

/**
 * Shows a minus sign without words, so the label has to say what the button does. A press dims the
 * red disc and leaves the sign as it is.
 */
const round = (name: string, place: Place) =>
  part(
    name,
    component(36, 36, {
      as: 'button',
      button: { label: '删除' },
      controllers: { button: ['up', 'down'] },
      children: [
        box({
          w: 36,
          h: 36,
          radius: radius.pill,
          fill: 'linear-gradient(180deg,#E7674B,#B53024)',
          on: { button: { down: { alpha: 0.7 } } },
        }),
        icon('minus', { x: 6, y: 6, size: 24 }),
      ],
    }),
    place,
  )

/**
 * Shared by the list of accounts and the box behind it, so that both appear and vanish together.
 * They come last in `saved` because they cover the two login buttons while open: the list reaches
 * from 192 to 372, and the buttons start at 208 and 308. The box takes its height from the list
 * through a relation.
 */
const openOnly = { pages: { arrow: ['open'] } }

/**
 * The lit background is tied to the pressed page and to "choosing", since a row is picked in that
 * state and not while accounts are being deleted. Long names end in an ellipsis after 270, before
 * they can run on under the delete button.
 */
const savedAccount = component(inner, 60, {
  as: 'button',
  controllers: { button: ['up', 'down'], delete: ['editing', 'choosing'] },
  children: [
    box({ ...look.rowLit, x: 4, y: 4, w: inner - 8, h: 52, pages: { button: ['down'], delete: ['choosing'] } }),
    face({ x: 16, y: 12, size: 36 }),
    text('account_txt', { x: 66, w: 270, h: 60, size: 22, fit: 'ellipsis' }),
    roomy(round('delete_btn', { x: inner - 52, y: 12 }), 10),
    box({ ...look.row, x: 16, y: 59, w: inner - 32, h: 1 }),
  ],
})

/**
 * `more` is spread last, so it can add states or override the defaults given here.
 */
const footLink = (name: string, words: string, x: number, more = {}) =>
  link(name, words, { x, y: 14, bold: true, by: 12, ...more })

/**
 * Has the same "delete" pages as `savedAccount`, but a controller of its own, so the rows and the
 * foot must be switched together. While editing, the same link reads 完成 in place of 删除账号 and keeps
 * its name.
 */
export const accountItemFoot = component(inner, 58, {
  controllers: { delete: ['editing', 'choosing'] },
  children: [
    icon('plus', { x: 32, y: 17, size: 24 }),
    footLink('add_new_account_btn', '添加账号', 64),
    footLink('delete_account_btn', '删除账号', inner - 112, { on: { delete: { editing: { text: '完成' } } } }),
  ],
})

/** The accounts that this device knows. */
export const saved = scenePanel({
  title: '欢迎回来',
  h: 420,
  controllers: { arrow: ['open', 'closed'] },
  children: [
    part(
      'current_account_comp',
      component(inner, 76, {
        as: 'button',
        children: [
          box({ ...look.field, w: inner, h: 76 }),
          face({ x: 16, y: 14, size: 48 }),
          text('account_txt', { x: 80, w: 270, h: 76, size: type.value, bold: true, fit: 'ellipsis' }),
        ],
      }),
      { x: margin, y: 108 },
    ),
    icon('down', {
      x: margin + inner - 52,
      y: 130,
      size: 32,
      color: color.second,
      pivot: [0.5, 0.5],
      on: { arrow: { open: { rotation: 180 } } },
      glide: motion.select,
    }),
    mainButton('quick_login_btn', '快速登录', 208),
    button('other_login_btn', '其他登录方式', { x: margin, y: 308, w: inner, kind: 'quiet', size: 24 }),
    box({
      ...look.window,
      radius: radius.button,
      name: 'account_list_back',
      x: margin,
      y: 192,
      w: inner,
      h: 180,
      relations: [{ to: 'account_list', sides: ['height'] }],
      ...openOnly,
    }),
    list('account_list', {
      x: margin,
      y: 192,
      w: inner,
      h: 180,
      item: savedAccount,
      scroll: 'vertical',
      select: 'none',
      ...openOnly,
    }),
  ],
})

/** The buttons for logins by other services, which depend on the channel. */
const channelLogins = component(116, 40, {
  controllers: { channel: ['appstore', 'other'] },
  children: [
    channelButton('apple_login_btn', 'apple', { x: 4, pages: { channel: ['appstore'] } }),
    channelButton('wechat_little_btn', 'wechat', { x: 68, pages: { channel: ['appstore'] } }),
    channelButton('wechat_big_btn', 'wechat', { pages: { channel: ['other'] } }, '微信登录'),
  ],
})

/**
 * Must stay a function declaration. `channelLogins` calls it above while the module loads, and a
 * `const` would not be initialised by then and would throw.
 */
function channelButton(name: string, drawing: string, place: Place, words = '') {
  // With words the width is 116: the title starts at 36 and is 80 wide. Without words the button
  // is a square of 40.
  const w = words ? 116 : 40
  // The picture shrinks to 28 to leave room for words, and is then centred at y = (40 - 28) / 2 =
  // 6. Alone it fills the height, at y = 0.
  const size = words ? 28 : 40
  return part(
    name,
    component(w, 40, {
      as: 'button',
      controllers: { button: ['up', 'down'] },
      children: [
        picture(`tovi/art/${drawing}.svg`, { y: (40 - size) / 2, w: size, h: size }),
        text('title', { text: words, x: 36, w: 80, h: 40 }),
      ],
    }),
    place,
  )
}

/**
 * Moves a link when a third way to log in stands beside it. The links go from 141 and 281 to 63
 * and 193, and the third one is at 323, so all three start 130 apart. The result holds an `on`,
 * which replaces one spread before it.
 */
const withThird = (x: number) => ({ on: { third: { some: { x } } } })

/**
 * The controllers go to the "window" component, which holds the title bar as well as these
 * children. The arrow in the title bar depends on the page "shown" of "back", so that page must
 * keep its name.
 */
export const phone = scenePanel({
  title: '手机号登录',
  h: 474,
  back: 'back_btn',
  controllers: { back: ['shown', 'hidden'], huaweiharmony: ['harmony', 'other'], third: ['none', 'some'] },
  children: [
    fieldPart('phone_num_input_comp', 108, {
      icon: 'phone',
      prompt: '请输入手机号',
      keyboard: 'tel',
      restrict: '0-9',
      // A number has 11 digits. Pasted numbers also contain gaps.
      maxLength: 13,
    }),
    mainButton('next_btn', '下一步', 196),
    part(
      'protocol',
      component(inner, 64, {
        children: [
          tick('check', '我已阅读并同意', { color: color.second }),
          linkedText([[agreements.user, '、']], { x: 200, y: 2 }),
          linkedText([[agreements.privacy, '和', agreements.child]], { x: 46, y: 32 }),
        ],
      }),
      { x: margin, y: 304 },
    ),
    link('guest_login_btn', '游客登录', { x: 141, y: 402, by: 14, ...withThird(63) }),
    link('account_login_btn', '账号登录', { x: 281, y: 402, by: 14, ...withThird(193) }),
    part('third_login_btn', channelLogins, { x: 323, y: 397, pages: { third: ['some'], huaweiharmony: ['other'] } }),
  ],
})

/**
 * One digit of the code. The page "current" lays the focused look over the plain one and shows the
 * caret. The blinking starts by itself and never ends, also while the caret is hidden, so changing
 * the page is enough to move the caret to another box.
 */
const codeBox: ComponentDef = component(60, 68, {
  controllers: { state: ['idle', 'current'] },
  children: [
    box({ ...look.field, w: 60, h: 68, radius: radius.tab }),
    box({ ...look.fieldFocused, w: 60, h: 68, radius: radius.tab, pages: { state: ['current'] } }),
    box({
      name: 'caret',
      fill: '#F6E3B4',
      x: 29,
      y: 17,
      w: 2.5,
      h: 34,
      touchable: false,
      pages: { state: ['current'] },
    }),
    number('txt', { w: 60, h: 68, high: 34, align: 'center' }),
  ],
  transitions: {
    blink: {
      auto: true,
      steps: [
        { target: 'caret', from: { alpha: 1 }, to: { alpha: 0 }, for: 0.55, ease: 'expoIn', repeat: -1, yoyo: true },
      ],
    },
  },
})

/**
 * Shared by "valid_btn" and the invisible input, and its `y` by the six boxes, so the area to
 * touch cannot drift away from what is seen.
 */
const codeBoxes = { x: margin, y: 188, w: inner, h: 68 }

/**
 * The boxes are spread so that the first starts at `margin` and the last ends at `margin + inner`;
 * an inner width of 410 would give steps of 70 and gaps of 10. "reGet" draws nothing, and the
 * texts over it are untouchable so that it gets the touch. In "ready" the fixed words vanish, so
 * "count_down_txt" has to hold the whole text then.
 */
export const code = scenePanel({
  title: '输入验证码',
  h: 404,
  back: 'back_btn',
  controllers: { resend: ['waiting', 'ready'] },
  children: [
    box({ ...look.field, x: margin, y: 105, w: inner, h: 64 }),
    icon('phone', { x: margin + 20, y: 123, size: 28 }),
    text('phone_txt', { x: margin + 62, y: 105, w: 190, h: 64, size: 26 }),
    part('reGet', component(150, 64, { as: 'button', button: { label: '重新获取' } }), {
      x: margin + inner - 150,
      y: 105,
    }),
    text('count_down_txt', {
      x: margin + inner - 18,
      y: 124,
      pivot: [1, 0, true],
      color: color.second,
      touchable: false,
      on: { resend: { ready: { color: color.won } } },
    }),
    label('重新获取', {
      x: margin + inner - 18,
      y: 124,
      pivot: [1, 0, true],
      color: color.second,
      touchable: false,
      pages: { resend: ['waiting'] },
      relations: [{ to: 'count_down_txt', sides: ['right-left'] }],
    }),
    box({ name: 'valid_btn', ...codeBoxes }),
    [1, 2, 3, 4, 5, 6].map((place, i) =>
      part(`code${place}`, codeBox, { x: margin + i * ((inner - 60) / 5), y: codeBoxes.y, touchable: false }),
    ),
    // The digits are shown in the boxes. The field itself lies over them and is invisible, so that a touch opens the
    // keyboard.
    {
      kind: 'input',
      name: 'n15',
      prompt: '验证码',
      alpha: 0,
      style: { size: 2 },
      keyboard: 'number',
      restrict: '0-9',
      maxLength: 6,
      ...codeBoxes,
    },
    mainButton('login_btn', '登录', 284),
  ],
})

/**
 * Both fields contain a child called "input_txt", so they can be told apart only by the name of
 * the part around them. Keep the spelling "passward" for the same reason.
 */
export const account = scenePanel({
  title: '账号登录',
  h: 438,
  back: 'back_btn',
  children: [
    fieldPart('account_input_txt', 108, { icon: 'user', prompt: '请输入账号', maxLength: 50 }),
    fieldPart('passward_input_txt', 188, { icon: 'lock', prompt: '请输入密码', password: true, maxLength: 50 }),
    link('forgetPassward_btn', '忘记密码？', { x: margin + inner - 110, y: 264 }),
    mainButton('login_btn', '登录', 314),
  ],
})

/**
 * The portrait of 48 with 12 above and below gives the height of 72 that the highlight fills.
 */
const choice = row(inner, {
  as: 'button',
  controllers: { button: ['up', 'down'] },
  children: [
    box({ ...look.rowLit, w: inner, h: 72, pages: { button: ['down'] } }),
    face({ x: 12, y: 12, size: 48 }),
    text('n6', { x: 76, w: 280, h: 72, size: type.value, bold: true, fit: 'ellipsis' }),
    icon('next', { x: inner - 40, y: 22, size: 28, color: color.second }),
  ],
})

/**
 * Three rows of 72 take 216 of the list's 260, so more accounts than that have to be scrolled to.
 */
export const choose = scenePanel({
  title: '选择账号',
  h: 440,
  children: [
    label('请选择要登录的账号', { y: 92, w: 502, h: 40, align: 'center', color: color.second }),
    list('account_list', { x: margin, y: 142, w: inner, h: 260, item: choice, scroll: 'vertical', select: 'none' }),
  ],
})
