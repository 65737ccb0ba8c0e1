/*
 * Lists the items that the player holds, one kind per page, with details and a button for the
 * selected one. `heldOn` builds `listed`, the list draws its cells from that array by index, and
 * `selected` looks up the same index, so the array and the list must change together. `use`
 * doesn't touch the display after equipping: the `EquipSlotUpdate` event redraws the cells and the
 * detail.
 */
import { EVT } from '../../../framework/core/evt'
import { serverNow } from '../../../framework/core/server-time'
import { durationOf } from '../../../framework/core/texts'
import { mySelf } from '../../../framework/managers/my-self'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { theObjectMgr } from '../../../net/lobby/model/object-mgr'
import { theMyself } from '../../../net/lobby/model/plaza-user'
import type { ItemPrototype } from '../../../net/lobby/model/prototypes'
import { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { UiList } from '../../../platform/ui/list'
import { UiObject } from '../../../platform/ui/object'
import { UrlJumper } from '../../../shell/start/url-jumper'
import { DressupMgr } from '../dress-up/dressup-mgr'
import { SelfHeadComp } from '../dress-up/self-head-comp'
import { PROFILE_PACKS } from './packs'

/** The pages of the backpack: items, then the kinds of dress-up, numbered as in `DressupClassid`. */
export enum PAGE_CATEGGORY {
  /**
   * The `page` controller's selected index is used directly as one of these numbers, so their
   * order must match the controller's pages.
   */
  item,
  head,
  card,
  scene,
}

/**
 * The id of an item that `heldOn` leaves out even if the player holds it.
 */
const NEVER_LISTED = 27

/**
 * Gives whether the item is held, the count and the expiry. An item that the player doesn't have
 * reads as not held, 0 and no expiry.
 */
const holdingOf = (itemId: number) => theMyself.getItemByID(itemId)?.isHold() ?? ([false, 0, null] as const)
/**
 * Whatever isn't a dress-up item belongs on the item page.
 */
const pageOf = (itemId: number) => DressupMgr.instance.getDressupItem(itemId)?.classid ?? PAGE_CATEGGORY.item
const isWorn = ({ itemId, equipSlotId }: ItemPrototype) => mySelf.getItemIdBySlot(equipSlotId) === itemId

/**
 * An id without a prototype is dropped by the empty array in `flatMap`, so the cells can rely on
 * having one.
 */
const heldOn = (page: number): ItemPrototype[] =>
  [...theMyself.getItemMap().keys()]
    .filter((id) => id !== NEVER_LISTED && holdingOf(id)[0] && pageOf(id) === page)
    .flatMap((id) => theObjectMgr.findItemPrototype(id) ?? [])

/**
 * `expiry` is in seconds, while `serverNow()` is divided by 1000 to match. With 93780 seconds
 * left, that is 1 day, 2 hours and 3 minutes. A time already past shows zeros, not negative
 * numbers.
 */
function timeLeft(expiry: number): string {
  const left = expiry - serverNow() / 1000
  if (left < 0) return '0天00时00分'
  const { days, hours, minutes } = durationOf(left)
  return `${days}天${hours}时${minutes}分`
}

/** The profile's page for the backpack, where the player looks at his items, uses them and wears them. */
export class UserInfoPackageComp extends FuiComp {
  static readonly PACKS = PROFILE_PACKS
  static readonly MAIN_PACK = 'userInfo'
  static readonly MAIN_NAME = 'UerInfoBackpackCompt'
  static get COMP_LINKS() {
    return SelfHeadComp.COMP_LINKS
  }

  private readonly ui = this.parts({
    list_item: UiList,
    img_none: UiObject,
    item_detail: UiObject,
    item_icon: UiObject,
    head: SelfHeadComp,
    btn_use: UiButton,
  })
  private listed: ItemPrototype[] = []

  protected override registEvents(): void {
    const { list_item, btn_use } = this.ui
    this.getController('page')?.on('changed', ({ selectedIndex }) => this.showPage(selectedIndex))
    list_item.itemRenderer = (index, cell) => fillCell(cell, this.listed[index]!)
    list_item.on('itemClick', this.showDetail, this)
    btn_use.onClick(this.use, this)
    // Redraws what is worn and keeps the selection. `listed` stays as it is until `showPage` runs
    // again.
    this.listen(EVT.EquipSlotUpdate, () => {
      list_item.refresh()
      this.showDetail()
    })
  }

  protected override onUiLoad(): void {
    this.showPage(PAGE_CATEGGORY.item)
  }

  private get selected(): ItemPrototype | undefined {
    return this.listed[this.ui.list_item.selectedIndex]
  }

  private showPage(page: number): void {
    const { list_item, img_none } = this.ui
    // Must come before `numItems` is set, because the cell renderer reads `listed`.
    this.listed = heldOn(page)
    img_none.visible = this.listed.length === 0
    list_item.numItems = this.listed.length
    list_item.scrollToTop()
    // On an empty page, index 0 finds no item, so `showDetail` hides the detail.
    list_item.selectedIndex = 0
    this.showDetail()
  }

  private showDetail(): void {
    const { item_detail, item_icon, head, btn_use } = this.ui
    const item = this.selected
    item_detail.visible = !!item
    if (!item) return
    const [isHeld, count, expiry] = holdingOf(item.itemId)
    const isFrame = pageOf(item.itemId) === PAGE_CATEGGORY.head
    head.visible = isFrame
    head.wear(item.itemId)
    // A head item is shown on the `head` part, so the plain icon is emptied for it.
    item_icon.icon = isFrame ? '' : item.imagePath
    this.setText('txt_item_name', item.name)
    this.setText('txt_item_detail', item.intro)
    // An item with an expiry counts as one, whatever `count` says.
    this.setText('txt_item_count', `拥有：${!isHeld ? 0 : expiry ? 1 : count}`)
    this.setText('txt_expiration_date', isHeld && expiry ? `剩余时间：${timeLeft(expiry)}` : '')
    // The button needs something to do: a slot to wear the item in, or a scheme to jump to.
    btn_use.visible = isHeld && (item.equipSlotId > 0 || item.scheme !== '')
    btn_use.title = !item.equipSlotId ? '去使用' : isWorn(item) ? '卸下' : '装备'
  }

  /**
   * Tells the cases apart just as the button's title does, so a change to one must be made to the
   * other: no slot jumps, a worn item comes off, the rest are put on.
   */
  private use(): void {
    const item = this.selected
    if (!item) return
    if (!item.equipSlotId) UrlJumper.jump(item.scheme)
    else if (isWorn(item)) plazaCtrl.unEquip(item.equipSlotId)
    else plazaCtrl.equip(item.equipSlotId, item.itemId)
  }
}

function fillCell(cell: UiComponent, item: ItemPrototype): void {
  const [, count, expiry] = holdingOf(item.itemId)
  cell.getChild('item_icon')!.icon = item.imagePath
  cell.setText('txt_item_number', expiry ? '1' : `x${count}`)
  cell.setPage('worn', isWorn(item) ? 'yes' : 'no')
}
