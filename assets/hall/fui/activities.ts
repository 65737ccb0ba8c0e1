import type { ComponentDef } from '../../../src/platform/ui/package'
import {
  type AnyIcon,
  anyIcon,
  box,
  component,
  dot,
  drawing,
  label,
  loader,
  look,
  motion,
  offerUrl,
  part,
  text,
  type,
  uiPackage,
} from '../../kit'

const hero = (name: string) => `kit/art/heroes/${name}.svg` as const

/** The sizes of an activity's button outside the bottom bar, of its picture and of its words. */
const OFFER = { w: 88, h: 84, picture: 58, top: 0, size: type.label }
/** The same sizes for a button in the bottom bar. */
const BAR = { w: 92, h: 76, picture: 40, top: 4, size: type.body }
type Shape = Record<keyof typeof OFFER, number>

const face = ({ w, h, picture, top, size }: Shape, icon: AnyIcon, words: string): ComponentDef =>
  component(w, h, {
    children: [
      anyIcon(icon, { name: 'picture', x: (w - picture) / 2, y: top, size: picture, pivot: [0.5, 0.7] }),
      label(words, { y: h - size - 9, w, h: size + 8, size, align: 'center', shadow: '0 1px 3px rgba(0,0,0,.6)' }),
    ],
  })

/** For buttons on the sky, where a plain picture is clearer than the round pictures of the left column. */
const PLAIN = { ...OFFER, picture: 50, top: 5 }

const faces = {
  activity_btn: face(PLAIN, offerUrl('lantern'), '活动'),
  welfareCenter_btn: face(PLAIN, offerUrl('gift'), '福利中心'),
  aristocrat_btn: face(PLAIN, offerUrl('crown'), '贵族特权'),
  welfare_btn: face(OFFER, hero('ad-welfare'), '广告福利'),
  newmonthcard_btn: face(OFFER, hero('month-card'), '超值月卡'),
  oldmonthcard_btn: face(OFFER, hero('member-card'), '会员卡'),
  piggybank_btn: face(OFFER, hero('piggy-bank'), '储蓄罐'),
  newer_btn: face(OFFER, hero('newcomer-gift'), '新人福利'),
  recall_btn: face(OFFER, hero('welcome-gate'), '回归豪礼'),
  newversionperks_btn: face(OFFER, hero('version-perks'), '更新福利'),
  newfirstrecharge_btn: face(OFFER, hero('first-recharge'), '首充礼包'),
  newfirstrechargeweekcard_btn: face(OFFER, hero('week-card'), '首充周卡'),
  infinitePlay_btn: face(OFFER, hero('unlimited-play'), '无限畅玩'),
  superSaverHpBean_btn: face(OFFER, hero('super-saver'), '特价金币'),
  lucksign_btn: face(OFFER, hero('luck-sign'), '幸运签到'),
  hourlyBenefits_btn: face(OFFER, hero('hourly-benefits'), '整点福利'),

  message_btn: face(BAR, 'mail', '消息'),
  pack_btn: face(BAR, 'bag', '背包'),
  task_btn: face(BAR, 'task', '任务'),
  server_btn: face(BAR, 'head', '客服'),
  exchange_btn: face(BAR, 'tick', '兑换'),
  setting_btn: face(BAR, 'gear', '设置'),
  record_btn: face(BAR, 'play', '回放'),
  shop_btn: face(BAR, 'shop', '商店'),
}

/** Lets the picture nod now and then. */
const nodding = (still: ComponentDef, animation: string): ComponentDef => ({
  ...still,
  transitions: {
    [animation]: {
      steps: [-9, 8, -5, 0].map((rotation, i) => ({
        target: 'picture',
        at: motion.rest + (i * motion.stir) / 4,
        for: motion.stir / 4,
        to: { rotation },
        ease: 'sineInOut' as const,
      })),
    },
  },
})

/**
 * The button of an entry. Its picture and words come from `faces`. The button adds the reaction to a press, and the
 * badges.
 */
function entryButton({ w, h, picture }: Shape, isAnimated: boolean): ComponentDef {
  const whole = { w, h, pivot: [0.5, 0.5] as [number, number], on: { button: { down: { scale: 0.92 } } } }
  const corner = (w + picture) / 2
  const white = { size: type.label, bold: true, align: 'center', color: '#FFFFFF' } as const
  const count = { x: corner - 14, y: -2, w: 26, h: 26, pages: { tip: ['2'] } }
  // The badge with a text covers the button's own words, because the picture already says the same.
  const words = { x: (w - 80) / 2, y: h - 25, w: 80, h: 24, pages: { tip: ['3'] } }
  const button = component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'down'], tip: ['0', '1', '2', '3'] },
    children: [
      loader('icon', { ...whole, glide: motion.press }),
      isAnimated && { kind: 'skeleton', name: 'loader_spine', ...whole, glide: motion.press },
      dot('dot', { x: corner - 10, pages: { tip: ['1'] } }),
      box({ ...look.dot, ...count }),
      text('txt_count', { ...count, ...white, fit: 'shrink' }),
      box({ ...look.dot, ...words }),
      text('txt_tip', { ...words, ...white, fit: 'shrink' }),
    ],
  })
  return component(w, h, { children: part('btn', button) })
}

export default uiPackage('activities', {
  ...faces,
  // Only a picture without words, because this activity draws its own ring around it.
  activeStar_btn: drawing(offerUrl('star'), 64, 64),
  icon_mfjb: nodding(faces.welfareCenter_btn, 'ani_mfjb'),
  icon_sclb: nodding(faces.newfirstrecharge_btn, 'ani_sclb'),
  icon_tjjd: nodding(faces.superSaverHpBean_btn, 'ani_tjjd'),
  HallLeftEntryComp: entryButton(OFFER, true),
  HallBottomEntryComp: entryButton(BAR, false),
})
