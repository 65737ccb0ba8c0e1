/*
 * Lays out the screen where two players form a team, with a panel for inviting friends at the
 * right. Each member's place switches between an invitation and a player's card. The role decides
 * what stands at the foot, and the controller "c_friends" hides the panel and shifts the rest to
 * the middle. The panel is an item of its own, which the screen takes by its address.
 */
import type { RelationDef } from '../../../src/platform/ui/package'
import { ruleButton } from '../../hallApp/screens/rooms'
import {
  avatar,
  box,
  button,
  cardFace,
  closeButton,
  color,
  component,
  currencies,
  doneMark,
  icon,
  iconText,
  label,
  loader,
  look,
  markedUp,
  motion,
  part,
  picture,
  placed,
  plate,
  radius,
  ribbon,
  screen,
  screenHead,
  text,
  type,
} from '../../kit'

const [w, h] = [300, 388]
const card = cardFace('ivory')
/**
 * The common place of the card's lines. It is spread after the card's own text styles, so its size
 * and alignment win over theirs.
 */
const line = { x: 16, w: w - 32, h: 40, size: 26, align: 'center' } as const

/** An empty place in the team, which looks like the back of a playing card with a plus on it. */
const emptyPlace = component(w, h, {
  as: 'button',
  children: [
    box({ ...look.ivory, w, h }),
    picture('kit/art/cards/back.svg', { x: 14, y: 14, w: w - 28, h: h - 28, fit: 'fill' }),
    box({ x: 88, y: 88, w: 124, h: 124, radius: radius.pill, fill: '#F3E3BE' }),
    icon('plus-bold', { x: 110, y: 110, size: 80, color: '#8F1D18' }),
    box({ x: 60, y: 292, w: 180, h: 52, radius: radius.pill, fill: 'rgba(50,6,6,.72)' }),
    text('title', { ...line, text: '邀请好友', y: 298, bold: true }),
  ],
})

/**
 * Pages add up through "placed": the words for a player who isn't ready need both page 1 of "join"
 * and page 0 of "ready". A child with its own pages for "join" would override those of the group.
 * The pivot in the middle lets "turnUp" open the card from its centre line, while x and y still
 * mean its corner.
 */
const member = component(w, h, {
  opaque: true,
  pivot: [0.5, 0.5],
  controllers: { join: ['0', '1'], captain: ['0', '1'], ready: ['0', '1'] },
  transitions: { turnUp: { steps: [{ from: { scaleX: 0 }, to: { scaleX: 1 }, for: motion.reward }] } },
  children: [
    part('btn_invite', emptyPlace, { pages: { join: ['0'] } }),
    placed({ pages: { join: ['1'] } }, [
      card.ground({ w, h }),
      avatar('ldr_Head', { x: 84, y: 32, size: 132 }),
      text('txt_Nickname', { ...card.title, ...line, y: 182, bold: true, fit: 'ellipsis' }),
      iconText('hpbean', { color: color.inkGold, icon: currencies.bean, x: 30, y: 228, w: 240, align: 'center' }),
      card.line({ x: 24, y: 284, w: w - 48 }),
      label('未准备', { ...card.second, ...line, y: 318, pages: { ready: ['0'] } }),
      placed({ y: 318, pages: { ready: ['1'] } }, [
        doneMark('', { x: 88, y: 3, size: 34 }),
        label('已准备', { x: 134, h: 40, size: 26, bold: true, color: '#17504E' }),
      ]),
      placed({ pages: { captain: ['1'] } }, ribbon('txt_captain', '队长', { x: -8, y: 12 })),
      closeButton('btn_KickOut', { x: w - 36, y: -16 }),
    ]),
  ],
})

/**
 * The loader for the host's list keeps a margin of 16 on every side: 468 − 32 = 436 and 538 − 32 =
 * 506.
 */
const PLATE = { w: 468, h: 538 }

/**
 * The plate stays on both pages; only its content changes between the invitation link and what the
 * host draws.
 */
const FriendsComp = component(PLATE.w, PLATE.h, {
  controllers: { c_source: ['link', 'host'] },
  children: [
    plate(PLATE),
    loader('ldr_Canvas', { x: 16, y: 16, w: 436, h: 506, pages: { c_source: ['host'] } }),
    placed({ pages: { c_source: ['link'] } }, [
      picture('kit/art/rabbit-cut.svg', { x: 178, y: 130, w: 112, h: 112, color: color.second, alpha: 0.55 }),
      label('把邀请链接发给好友，打开即可入队', {
        x: 34,
        y: 256,
        w: 400,
        h: 32,
        align: 'center',
        color: color.second,
      }),
      button('btn_copy', '复制邀请链接', { x: 109, y: 312, w: 250, h: 70, kind: 'second' }),
    ]),
  ],
})

const inTheMiddle: RelationDef[] = [{ sides: ['center-center', 'middle-middle'] }]
/**
 * Keeps the distance to the bottom edge when the height changes, whereas the members above keep
 * theirs to the middle.
 */
const atTheFoot: RelationDef[] = [{ sides: ['center-center', 'bottom-bottom'] }]

/** The place of a child when the list of friends is shown. Without the list, the child moves to the middle. */
const centred = (x: number) => ({ x, on: { c_friends: { none: { x: x + 234 } } } })

/**
 * Members, button and tips share the centre line x = 448: the members reach from 128 to 768, and
 * the button has 283 + 165. Without friends, all move by 234, half the panel's width, to 682, so a
 * new child of this group needs "centred" as well. The empty note isn't the same as none: it
 * creates the second line for code to fill and raises the title by 12 pixels. On the role "none",
 * neither button nor tips are shown.
 */
const TeamComp = component(screen.w, screen.h, {
  controllers: { c_role: ['none', 'captain', 'teammate'], c_friends: ['shown', 'none'] },
  children: [
    screenHead('组队2V2', { back: 'btn_return' }),
    [128, 468].map((x, i) => part(`comp_Member${i}`, member, { ...centred(x), y: 144, relations: inTheMiddle })),
    part('comp_Friends', 'ui://miniHall/FriendsComp', {
      x: 876,
      y: 116,
      relations: [{ sides: ['right-right', 'middle-middle'] }],
      pages: { c_friends: ['shown'] },
    }),
    ruleButton,
    button('btn_Start', '开始游戏', {
      ...centred(283),
      y: 634,
      w: 330,
      h: 104,
      note: '',
      pages: { c_role: ['captain'] },
      relations: atTheFoot,
    }),
    text('text_teammatetips', {
      ...centred(168),
      y: 664,
      w: 560,
      h: 60,
      size: type.value,
      align: 'center',
      ...markedUp,
      pages: { c_role: ['teammate'] },
      relations: atTheFoot,
    }),
  ],
})

export const miniTeam = { TeamComp, FriendsComp }
