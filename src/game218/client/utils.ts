/*
 * Offers the framework's text helpers under one name, and names the play modes, with 经典 for the
 * remaining ones.
 */
import { formatDate, formatMoney, formatMoneyShort, randomShare } from '../../framework/core/texts'
import { PlayMode } from './global-def'

export const Utils = {
  formatMoney,
  formatMoneyShort,
  formatDate,
  randomShare,

  playModeName(mode: PlayMode): string {
    if (mode === PlayMode.TuantuanZhuan) return '团团转'
    return mode === PlayMode.BuXiPai ? '不洗牌' : '经典'
  },
}
