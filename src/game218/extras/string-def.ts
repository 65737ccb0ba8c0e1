/** The phrases of the chat. A message contains the number of its phrase in this list, from 1 on. */
const phrases: readonly string[] = [
  '快快快！快快快！',
  '哎呀手滑了！出错牌了！',
  '这把靠你了',
  '打成这样还好意思怪别人？',
  '能不能快点，我还赶着烧饭呢！',
  '水平不高，还请多多包涵',
  '队友，快出牌呀！',
  '炸弹这么多？各位牌都这么好？',
  '管上啊！他要跑啦！',
  '不要急，稳一点，我们能赢！',
  '遇到你是我一生的幸运',
  '技术不错哦！下把继续啊',
  '牌捏在手里留着过年啊？',
]

export const StringDef = {
  ChatString: { man: phrases, woman: phrases },
  /** The names of the game's variants ("play methods"). The index is the first digit of the room mode. */
  GAME_MODE: ['', '经典', '团团转', '不洗牌'],
  /** The names of the room types. The index is the last digit of the room mode. */
  ROOM_TYPE: ['', '新手场', '初级场', '中级场', '高级场'],
} as const
