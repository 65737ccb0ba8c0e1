/*
 * Builds the settings in two forms: a window with a game and a privacy page, and a single smaller
 * dialog. Both show the same block with the player and the sound switches. The tiles take their
 * places from a numbered two-column grid, so an element's position follows from its index.
 * Controllers hide what a platform or account doesn't offer.
 */
import { selfHead } from '../../hall/dress-up'
import {
  box,
  button,
  type Children,
  color,
  component,
  dialog,
  type IconName,
  look,
  nightDialog,
  part,
  placed,
  side,
  tabList,
  text,
  tick,
  tile,
  toggle,
  type,
  uiPackage,
  wayButton,
} from '../../kit'

const WIDE = side.content.w
/**
 * The width of one column. Two columns and the gap of 12 make 856.
 */
const HALF = 422

/** The place of a tile. The tiles stand in two columns below the player's picture and name. */
const slot = (index: number) => ({ x: (index % 2) * (HALF + 12), y: 116 + Math.floor(index / 2) * 88 })

/**
 * Puts the switch on top of its tile at the right end. Both are in one group, so they move
 * together with the slot.
 */
const sound = (index: number, name: string, title: string, icon: IconName): Children =>
  placed(slot(index), [tile(title, { w: HALF, icon }), toggle(name, { x: HALF - 112, y: 14, label: title })])

/**
 * The sounds take slots 0 and 1, so tiles that follow this block must start at slot 2. Two
 * components use it, and a change here shows in both.
 */
const playerAndSounds: Children = [
  box({ ...look.tile, w: WIDE, h: 104 }),
  selfHead('head_img', 18, 14, 76),
  text('user_name_text', { x: 112, y: 18, w: 290, h: 36, size: 26, bold: true, fit: 'ellipsis' }),
  text('user_id', { text: '账号:{id=}', vars: true, x: 112, y: 57, w: 290, h: 28, color: color.second }),
  tick('checkbox_male', '男', { x: 420, y: 35, size: type.value }),
  tick('checkbox_female', '女', { x: 530, y: 35, size: type.value }),
  sound(0, 'check_music', '音乐', 'music'),
  sound(1, 'check_effect', '音效', 'sound'),
]

/**
 * The place at the right of the player's name. One form puts the account button there and the
 * other the button to sync the picture.
 */
const besidePlayer = { kind: 'second', small: true, x: 692, y: 26, w: 144, h: 52 } as const
const footnote = { w: WIDE, h: 32, align: 'center', color: color.second } as const

/**
 * Places a button by slot number. Slot 2 is at 0, 204 and slot 3 at 434, 204.
 */
const wayAt = (index: number, name: string, title: string, icon: IconName) =>
  wayButton(name, title, { ...slot(index), w: HALF, icon })

/** A button that moves up one place if there is no customer service. */
const behindService = (...args: Parameters<typeof wayAt>) => ({
  ...wayAt(...args),
  on: { service: { none: slot(args[0] - 1) } },
})

/**
 * Without customer service, slot 2 is free and the three tiles after it each move up: the repair
 * tile goes from 434, 204 to 0, 204, and the user centre from 0, 292 to 434, 204. The indexes must
 * therefore stay in one run after the service tile.
 */
const GameSettingComp = component(WIDE, 456, {
  controllers: { platform: ['0', '1'], service: ['shown', 'none'] },
  children: [
    playerAndSounds,
    button('switch_account_btn', '切换账号', besidePlayer),
    { ...wayAt(2, 'online_service_btn', '在线客服', 'head'), pages: { service: ['shown'] } },
    behindService(3, 'custom_repair_btn', '修复缓存', 'repair'),
    behindService(4, 'btn_userCenter', '用户中心', 'user'),
    behindService(5, 'btn_logout', '注销账号', 'shield'),
    // Hidden on iOS, where an app can't end itself.
    button('close_game_btn', '退出游戏', {
      kind: 'quiet',
      icon: 'exit',
      x: 298,
      y: 384,
      w: 260,
      pages: { platform: ['0'] },
    }),
  ],
})

/**
 * Three full-width tiles step by 116, a height of 104 and a gap of 12. They end at 336, which
 * leaves the bottom for the two version texts.
 */
const PrivacySettingComp = component(WIDE, 456, {
  children: [
    wayButton('user_agree_btn', '用户服务协议', { w: WIDE, h: 104, icon: 'agreement' }),
    wayButton('privacy_clause_btn', '隐私政策', { y: 116, w: WIDE, h: 104, icon: 'shield' }),
    wayButton('parent_custody_btn', '儿童隐私政策', { y: 232, w: WIDE, h: 104, icon: 'people' }),
    text('txt_app_ver', { ...footnote, y: 365 }),
    text('text_hotupdate', { ...footnote, y: 397 }),
  ],
})

const page = { x: side.content.x, y: side.content.y }

/**
 * The pages are referred to by package and component name in a string, so renaming
 * `GameSettingComp`, `PrivacySettingComp` or the package means changing these addresses too. The
 * type checker can't be relied on to notice.
 */
const Main = nightDialog(592, {
  title: '设置',
  controllers: { page: ['game', 'privacy'] },
  children: [
    tabList('list_switch', { x: 34, y: 34, w: 212, rows: 2, items: [{ title: '游戏' }, { title: '隐私' }] }),
    part('game', 'ui://actSetting/GameSettingComp', { ...page, pages: { page: ['game'] } }),
    part('privacy', 'ui://actSetting/PrivacySettingComp', { ...page, pages: { page: ['privacy'] } }),
  ],
})

/**
 * The 76 extra pixels are a margin of 38 on each side of the shared block. The policy tiles take
 * slots 2 and 3, and the repair tile starts at slot 4 but spans both columns.
 */
const MiniSettingComp = dialog(WIDE + 76, 552, {
  title: '设置',
  controllers: { cHeadSync: ['0', '1'] },
  children: placed({ x: 38, y: 104 }, [
    playerAndSounds,
    button('wx_sync_btn', '同步头像', { ...besidePlayer, pages: { cHeadSync: ['1'] } }),
    wayAt(2, 'user_agree_btn', '用户服务协议', 'agreement'),
    wayAt(3, 'privacy_clause_btn', '隐私政策', 'shield'),
    wayButton('custom_repair_btn', '修复缓存', { ...slot(4), w: WIDE, icon: 'repair' }),
    text('text_ver', { ...footnote, y: 384 }),
  ]),
})

export default uiPackage('actSetting', { Main, GameSettingComp, PrivacySettingComp, MiniSettingComp })
