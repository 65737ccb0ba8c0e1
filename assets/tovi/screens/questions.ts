/*
 * Describes windows that stop the player around login: to undo an account's cancellation, to turn
 * down a guest, to ask for consent and to ask for his identity. The first three share one size,
 * one text block and one pair of button places. The last moves the pair down to make room for two
 * input fields.
 */
import { button, color, component, field, label, part } from '../../kit'
import { overlay } from './frames'

const W = 620

const words = (text: string) =>
  label(text, { x: 50, y: 106, w: W - 100, h: 130, size: 24, leading: 8, align: 'center', wrap: true })

/**
 * The pair is centred with a gap of 28: 76 + 220 + 28 + 220 + 76 = 620.
 */
const [left, right] = [
  { x: 76, y: 260, w: 220, h: 68 },
  { x: 324, y: 260, w: 220, h: 68 },
]

export const reminder = overlay(W, 372, {
  title: '温馨提示',
  close: 'close_btn',
  children: [
    words('该账号正在注销中。\n继续登录将撤销注销，账号恢复正常。'),
    button('otherLogin', '切换账号', { ...left, kind: 'quiet' }),
    button('continueLogin', '继续登录', right),
  ],
})

/** Tells the player that he can't log in as a guest here, because the device can't tell the app his phone number. */
export const trial = overlay(W, 372, {
  title: '游客登录',
  close: 'continue_btn',
  controllers: { wechat: ['offered', 'missing'] },
  children: [
    words('当前设备暂不支持游客进入。\n登录后，游戏记录会随账号保存。'),
    button('wechat_btn', '微信登录', { ...left, kind: 'second', pages: { wechat: ['offered'] } }),
    button('other_btn', '其他登录方式', { ...right, on: { wechat: { missing: { x: 200 } } } }),
  ],
})

/**
 * There is no close button, so the player has to answer with one of the two buttons.
 */
export const exitTip = overlay(W, 372, {
  title: '温馨提示',
  close: false,
  children: [
    words('需要您同意用户服务协议和隐私政策，\n我们才能为您提供服务。'),
    button('exit_btn', '退出', { ...left, kind: 'quiet' }),
    button('try_more_thinking_btn', '再想想', right),
  ],
})

/**
 * `options` is spread last, so a caller can override the position and size of the input as well as
 * add limits.
 */
const entry = (name: string, input: string, y: number, title: string, options: Partial<Parameters<typeof field>[1]>) =>
  part(
    name,
    component(500, 64, {
      children: [
        label(title, { w: 110, h: 64, size: 22, color: color.second }),
        field(input, { x: 116, y: 0, w: 384, size: 24, ...options }),
      ],
    }),
    { x: 60, y },
  )

/**
 * The identity number is limited in length and characters, but not in their order: an X could
 * stand first. The field alone therefore doesn't prove a number valid.
 */
export const realName = overlay(W, 446, {
  title: '实名认证',
  close: false,
  children: [
    label('根据国家规定，请填写真实身份信息后继续游戏。', { y: 92, w: W, h: 40, align: 'center', color: color.second }),
    entry('account_input_comp', 'name_input_txt', 148, '姓名', { prompt: '请输入姓名', maxLength: 30 }),
    entry('id_input_comp', 'id_input_txt', 228, '身份证号', {
      prompt: '请输入身份证号',
      maxLength: 18,
      restrict: '0-9Xx',
    }),
    button('cancel_exit_btn', '退出登录', { ...left, y: 334, kind: 'quiet' }),
    button('real_name_btn', '提交认证', { ...right, y: 334 }),
  ],
})
