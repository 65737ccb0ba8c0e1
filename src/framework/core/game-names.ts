/** The operator's games by id. Only 218 is played here; the hall lists the others and the analytics name them. */
export const GAME_NAMES: Readonly<Record<number, string>> = {
  201: '跑得快',
  202: '三人翻簇',
  203: '军棋',
  218: '翻簇',
  230: '五子棋',
  232: '争上游',
  233: '象棋',
  296: '四人麻将',
}
