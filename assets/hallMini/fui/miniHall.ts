import { button, component, dialog, label, linkedText, uiPackage } from '../../kit'
import { miniMain } from '../screens/mini-main'
import { miniTeam } from '../screens/mini-team'

/**
 * MenuSafeComp has no size of its own and is anchored at its top right corner, so any width it
 * gets extends to the left.
 */
export default uiPackage('miniHall', {
  ...miniMain,
  ...miniTeam,

  MenuSafeComp: component(0, 0, { pivot: [1, 0, true] }),

  ComplianceComp: dialog(680, 410, {
    title: '用户协议与隐私政策',
    close: false,
    children: [
      label('欢迎来到翻簇！', { x: 43, y: 104, h: 30, bold: true }),
      linkedText(
        [
          [
            '开始游戏前，请阅读',
            ['user_agreement_btn', '《用户服务协议》'],
            '和',
            ['pricacy_btn', '《隐私政策》'],
            '，',
          ],
          ['了解您的权利，以及我们如何收集、使用和保护您的信息。'],
          [],
          ['点击“同意”，即表示您已阅读并同意；不同意将退出游戏。'],
        ],
        { x: 43, y: 142 },
      ),
      button('refuse_btn', '不同意', { x: 110, y: 302, w: 220, h: 68, kind: 'quiet' }),
      button('agree_btn', '同意', { x: 350, y: 302, w: 220, h: 68 }),
    ],
  }),
})
