/**
 * The names of the operator's games, by id. This app contains only game 218. The hall and the analytics need the names
 * of the others, too.
 */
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
