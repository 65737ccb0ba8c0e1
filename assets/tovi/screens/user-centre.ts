/*
 * Describes the pages of the player's account: profile, phone binding, cancellation, agreements
 * and payment records. `page` gives each of them the common title bar, and `area` groups children
 * under a name without shifting their coordinates. Where data has to be requested, one controller
 * switches between the spinner and the results, so the two never show together. All of it is
 * layout, which other code fills and switches by the names of children and pages.
 */
import type { ComponentDef } from '../../../src/platform/ui/package'
import {
  beside,
  box,
  button,
  type Children,
  type ComponentOptions,
  color,
  component,
  doneMark,
  empty,
  field,
  icon,
  inner,
  label,
  link,
  list,
  loader,
  look,
  margin,
  panelWidth,
  part,
  pressed,
  row,
  spinner,
  text,
  tick,
  type,
} from '../../kit'
import { face, overlay, scenePanel, titleBar } from './frames'

/**
 * `satisfies` checks the object but keeps its exact type, so it can be spread into several
 * definitions without `'button'` widening to any string.
 */
const pressable = { as: 'button', controllers: { button: ['up', 'down'] } } satisfies ComponentOptions
const TEAL = '#8CD9C4'

/**
 * `page` names its title bar by a package address in a string, which the compiler can't check. It
 * also passes a title and a starting page of `back`, so the words and state given here are only
 * first values.
 */
export const userTitle = component(panelWidth, 84, {
  controllers: { back: ['shown', 'hidden'] },
  children: titleBar({ title: '用户中心', w: panelWidth, back: 'back_btn', close: 'close_btn' }),
})

/**
 * `options` comes after `service` and can override it, but `head` comes last, so a page can't
 * replace its title bar. `user` is the only page that passes 'hidden' for `back`.
 */
const page = (title: string, h: number, options: ComponentOptions, back = 'shown'): ComponentDef =>
  scenePanel({
    title,
    h,
    service: false,
    ...options,
    head: part('user_title_comp', 'ui://tovi/UserTitleComp', { title, start: { back } }),
  })

/** A part of a page whose children stand where they would on the page itself. */
const area = (name: string, h: number, options: ComponentOptions, start?: Record<string, string>) =>
  part(name, component(panelWidth, h, options), { start })

/**
 * The look is that of a row, squeezed to a height of 1 by the values after the spread.
 */
const hairline = (y: number) => box({ ...look.row, x: margin, y, w: inner, h: 1 })
/**
 * Leaves 3 free above and below: in a row of 58 the light is 52 high. It needs a parent whose
 * `button` controller has a 'down' page.
 */
const lit = (h: number) => box({ ...look.rowLit, y: 3, w: inner, h: h - 6, pages: { button: ['down'] } })
/**
 * Gives no height. Callers that need a certain one add it after the spread.
 */
const wide = (y: number) => ({ x: margin, y, w: inner })

/** A spinner in the place of data that has been requested. */
const asking = (controller: string, y: number) =>
  part('spinner', spinner, { x: (panelWidth - 96) / 2, y, scale: 0.6, pages: { [controller]: ['asking'] } })

/**
 * One row serves two purposes: 'way' leads on to something and has the arrow and the pressed
 * light, while 'realName' only shows a status. The new `pages` object replaces the one from `lit`
 * as a whole, so `button: ['down']` has to be repeated, or nothing would tie the light to the
 * press.
 */
const entry = component(inner, 58, {
  as: 'button',
  controllers: { button: ['up', 'down'], kind: ['way', 'realName'], real_name: ['verified', 'unverified'] },
  children: [
    box({ ...look.row, w: inner, h: 1 }),
    { ...lit(58), pages: { button: ['down'], kind: ['way'] } },
    loader('icon', { x: 8, y: 15, w: 30, h: 30, color: color.text }),
    text('name_txt', { x: 54, w: 250, h: 60, size: type.value }),
    icon('next', { x: inner - 34, y: 17, size: 26, color: color.second, pages: { kind: ['way'] } }),
    text('real_name_txt', {
      text: '已实名',
      x: inner - 108,
      w: 100,
      h: 60,
      align: 'right',
      color: TEAL,
      pages: { kind: ['realName'] },
      on: { real_name: { unverified: { text: '未实名', color: color.second } } },
    }),
  ],
})

/**
 * The icon of 24 has 8 around it on each side, which makes a target of 40 that is easier to hit.
 * The button has no visible words, so the label names it.
 */
const copyButton = component(40, 40, {
  ...pressable,
  button: { label: '复制编号' },
  children: [icon('copy', { x: 8, y: 8, size: 24, ...pressed })],
})

/**
 * The info area covers the whole page, and the list lies over its free middle: 198 + 6 * 58 = 546,
 * which leaves 16 above the button at 562. The copy button is tied to the right side of the
 * number, because that text can be shorter or longer.
 */
export const user = page(
  '用户中心',
  660,
  {
    children: [
      area('user_info_comp', 660, {
        children: [
          face({ x: margin, y: 100, size: 80 }),
          text('nick_name_txt', { x: 144, y: 100, w: 314, h: 42, size: type.button, bold: true, fit: 'ellipsis' }),
          text('id_txt', {
            text: '用户编号：{id=}',
            vars: true,
            x: 144,
            y: 144,
            w: 270,
            h: 32,
            hug: 0,
            color: color.second,
          }),
          part('copy_id_btn', copyButton, { x: 418, y: 140, ...beside('id_txt', 'right') }),
          button('switch_account_btn', '切换账号', { ...wide(562), kind: 'quiet', size: 24 }),
        ],
      }),
      list('label_list', { ...wide(198), h: 6 * 58, item: entry, scroll: 'vertical', select: 'none' }),
    ],
  },
  'hidden',
)

/**
 * The order of the three arrays must match the three names. `known` covers both results of the
 * request, so whatever carries it is absent while the page is still asking.
 */
const [bound, unbound, known] = [['bound'], ['unbound'], ['bound', 'unbound']].map((cBind) => ({ pages: { cBind } }))

/**
 * Starts on 'asking', so that no binding state is claimed before the answer is there. A single
 * button serves both results, and only its words change when a phone is already bound.
 */
export const security = page('账号安全', 372, {
  children: area(
    'security_safe_comp',
    372,
    {
      controllers: { cBind: ['bound', 'unbound', 'asking'] },
      children: [
        icon('phone', { x: margin + 8, y: 123, size: 30, ...known }),
        label('手机号', { x: margin + 54, y: 102, h: 72, size: type.value, ...known }),
        text('phone_txt', { x: 230, y: 102, w: 220, h: 72, size: 26, bold: true, align: 'right', ...bound }),
        label('未绑定', {
          x: 230,
          y: 102,
          w: 220,
          h: 72,
          size: type.value,
          align: 'right',
          color: color.second,
          ...unbound,
        }),
        { ...hairline(176), ...known },
        label('绑定手机号后，可以用短信验证码登录。', {
          ...wide(188),
          h: 44,
          align: 'center',
          color: color.second,
          ...known,
        }),
        button('bind_btn', '绑定手机', {
          ...wide(252),
          h: 76,
          size: type.title,
          ...known,
          on: { cBind: { bound: { text: '更换手机号' } } },
        }),
        asking('cBind', 164),
      ],
    },
    { cBind: 'asking' },
  ),
})

/**
 * The thin line at the left edge parts the button from the input that it stands in. While
 * disabled, the words take the secondary colour.
 */
const sendButton = component(146, 64, {
  as: 'button',
  controllers: { button: ['up', 'down', 'disabled'] },
  children: [
    box({ fill: 'rgba(248,238,214,.2)', y: 16, w: 1.5, h: 32 }),
    text('title', {
      text: '发送验证码',
      w: 146,
      h: 64,
      align: 'center',
      color: color.won,
      on: { button: { down: { alpha: 0.55 }, disabled: { color: color.second } } },
    }),
  ],
})

/**
 * Each input gets a component of its own, so the children count their coordinates from the corner
 * of that part and not of the page.
 */
const fieldPart = (name: string, y: number, children: Children) =>
  part(name, component(inner, 64, { children }), { x: margin, y })
const digits = { x: 0, y: 0, w: inner, restrict: '0-9' }

/**
 * `right: 146` reserves the end of the code field for the send button, which is 146 wide and
 * starts at `inner - 146`. Change these numbers together, or the digits run under the button.
 */
export const bindMobile = page('绑定手机', 408, {
  children: [
    fieldPart(
      'phone_inputtxt_comp',
      112,
      field('phone_input_txt', { ...digits, icon: 'phone', prompt: '请输入手机号', keyboard: 'tel', maxLength: 13 }),
    ),
    fieldPart('sms_inputtxt_comp', 196, [
      field('sms_input_txt', {
        ...digits,
        icon: 'shield',
        prompt: '请输入验证码',
        keyboard: 'number',
        maxLength: 6,
        right: 146,
      }),
      part('send_sms_btn', sendButton, { x: inner - 146 }),
    ]),
    button('bind_btn', '绑定', { ...wide(292), h: 76, size: type.title }),
  ],
})

/**
 * Each y is set by hand and depends on the lines in the term before it: one line takes 51 (100 to
 * 151), two take 83 (151 to 234). A longer text means moving all that follows, including the
 * hairline at 382.
 */
const terms: [y: number, words: string][] = [
  [100, '账号内没有未完成的充值订单。'],
  [151, '注销后，金币、Z币、奖券和道具全部\n清空，无法找回。'],
  [234, '手机号和实名信息同时解除绑定。'],
  [285, '提交后有冷静期，期间重新登录可以\n取消注销。'],
]

/**
 * Number and words are separate labels, so that the second line of a term starts under its first
 * word and not under the number.
 */
export const cancellation = page('注销账号', 580, {
  children: [
    terms.map(([y, words], index) => [
      label(`${index + 1}.`, { x: margin, y, size: 22 }),
      label(words, { x: margin + 26, y, size: 22 }),
    ]),
    hairline(382),
    area('confirm_comp', 580, {
      children: [
        tick('check', '我已阅读并同意', { x: margin, y: 404, color: color.second }),
        link('privacy_btn', '注销协议', { x: margin + 206, y: 406, bold: true, by: 4 }),
        button('next_btn', '下一步', { ...wide(462), h: 72, kind: 'danger' }),
      ],
    }),
  ],
})

const notice = (words: string, y: number) =>
  label(words, { x: 30, y, w: panelWidth - 60, h: 96, size: type.value, leading: 8, align: 'center', wrap: true })

/**
 * The button that goes on with the cancellation is the quiet one. The gap between the two is 215 -
 * 199 = 16.
 */
export const cancellationAlert = overlay(panelWidth, 330, {
  title: '提示',
  close: 'close_btn',
  children: [
    notice('注销后账号内的所有资产都会清空，\n确定继续吗？', 98),
    button('continue_btn', '继续注销', { x: margin, y: 222, w: 199, kind: 'quiet', size: 26 }),
    button('cancel_btn', '再想想', { x: margin + 215, y: 222, w: 199, size: 26 }),
  ],
})

/**
 * The button is the only way out that the window offers, as the title bar has no close button.
 */
export const cancellationSuccess = overlay(panelWidth, 410, {
  title: '申请已提交',
  close: false,
  children: [
    doneMark('done', { x: (panelWidth - 72) / 2, y: 104, size: 72 }),
    notice('账号已进入冷静期，\n期间重新登录可以取消注销。', 186),
    button('confirm_btn', '我知道了', wide(302)),
  ],
})

/**
 * Rows follow each other without a gap: index 3 starts at 96 + 3 * 72 = 312 and ends at 384.
 */
const agreement = (name: string, title: string, index: number) =>
  part(
    name,
    row(inner, {
      ...pressable,
      children: [
        lit(72),
        icon('paper', { x: 8, y: 21, size: 30 }),
        text('title', { text: title, x: 54, w: 300, h: 72, size: type.value }),
        icon('next', { x: inner - 34, y: 23, size: 26, color: color.second }),
      ],
    }),
    { x: margin, y: 96 + index * 72 },
  )

/**
 * `Object.entries` keeps the order in which these keys are written, so that is also the order on
 * screen. Each key becomes the name of its button.
 */
export const permission = page('协议与政策', 424, {
  children: Object.entries({
    user_agreement_btn: '用户服务协议',
    privacy_btn: '隐私政策',
    parents_care_btn: '家长监护',
    child_privacy_btn: '儿童隐私政策',
  }).map(([name, title], index) => agreement(name, title, index)),
})

/**
 * A payment in the player's list. The pages of "state" are the statuses in the server's order, and one for all others.
 */
const order = (doubtful: string, sign: 'next' | 'copy') =>
  row(inner, {
    h: 76,
    controllers: { state: ['unpaid', 'paid', 'refunded', 'closed', 'doubtful', 'unknown'] },
    children: [
      text('deal_price_txt', { y: 9, w: 250, h: 34, size: type.value, bold: true }),
      text('recharge_time_txt', { y: 42, w: 250, h: 28, color: color.second }),
      text('state_words', {
        text: '待支付',
        x: inner - 150,
        w: 150,
        h: 76,
        size: 22,
        align: 'right',
        pages: { state: ['unpaid', 'paid', 'refunded', 'closed', 'unknown'] },
        on: {
          state: {
            paid: { text: '已到账' },
            refunded: { text: '已退款', color: color.off },
            closed: { text: '已关闭', color: color.off },
            unknown: { text: '状态未知', color: color.off },
          },
        },
      }),
      part(
        'state_txt',
        component(150, 76, {
          ...pressable,
          children: [
            text('title', {
              text: doubtful,
              w: 120,
              h: 76,
              size: 22,
              bold: true,
              align: 'right',
              color: color.won,
              ...pressed,
            }),
            icon(sign, { x: 126, y: 26, size: 24, color: color.won, ...pressed }),
          ],
        }),
        { x: inner - 150, pages: { state: ['doubtful'] } },
      ),
    ],
  })

/**
 * List and empty message take the same place, 96 to 476, and `state` shows one of them or the
 * spinner. `foot` isn't tied to a state, so it stays in all three and has to start below 476.
 */
const ordersPage = (title: string, name: string, item: ComponentDef, none: string, foot: Children) =>
  page(title, 600, {
    controllers: { state: ['none', 'some', 'asking'] },
    children: [
      list(name, { ...wide(96), h: 5 * 76, item, scroll: 'vertical', select: 'none', pages: { state: ['some'] } }),
      empty(none, { ...wide(96), h: 5 * 76, pages: { state: ['none'] } }),
      asking('state', 238),
      foot,
    ],
  })

/**
 * In this list a doubtful payment carries an arrow and reads as not received.
 */
export const rechargeRecord = ordersPage(
  '充值记录',
  'record_list',
  order('未到账', 'next'),
  '暂无充值记录',
  button('doubt_btn', '疑问订单', { ...wide(496), kind: 'quiet', size: 24 }),
)

/**
 * The same rows as in the full record, but here a doubtful payment offers to copy its order
 * number, which the words at the foot ask the player to do.
 */
export const rechargeDoubt = ordersPage(
  '疑问订单',
  'doubt_list',
  order('复制单号', 'copy'),
  '暂无疑问订单',
  label('已付款却没有到账？\n请复制订单号，联系客服处理。', {
    ...wide(490),
    h: 76,
    align: 'center',
    wrap: true,
    color: color.second,
  }),
)
