import { color, component, label, type } from '../kit'

const METHODS = { 21801: '经典翻簇', 21802: '团团转', 21803: '不洗牌', 21806: '八红桃' }

export const ROOM_TAB = { w: 148, h: 52 }

const words = (name: string, bold: boolean, ink: string) =>
  component(ROOM_TAB.w, ROOM_TAB.h, {
    children: label(name, { ...ROOM_TAB, size: type.value, align: 'center', bold, color: ink }),
  })

/** What the tabs of the room list say, by game and play method. */
export const roomTabs = Object.fromEntries(
  Object.entries(METHODS).flatMap(([id, name]) => [
    [`${id}_selected`, words(name, true, color.ink)],
    [`${id}_unselected`, words(name, false, color.unchosen)],
  ]),
)
