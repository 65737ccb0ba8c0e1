/** What a player is told when he can't enter a room. */
export const ClientString = {
  STRING_HPBEANS_MAX: '您的金币大于21亿，将无法进入游戏房间，建议在保险箱储存起来，保险箱内可以随时取出!',
  STRING_KICKED_OUT_ROOM_SCORE_HIGHER_SETTING: '您的财富和水平已经很高了，前往更高级场吧！',
  STRING_ROOM_IS_INMAINTAINING: '游戏正在维护中，请稍后尝试！',
  STRING_WEALTH_NOT_ENOUGH_RECHARGE: '您的财富不足，是否进行充值？',
  STRING_HPBEANS_NOT_ENOUGH_RECHARGE: '您的金币不足，是否马上补充？',
  STRING_NO_SUITABLE_ROOM: '没有找到合适的房间，请稍后再试！',
} as const
