/*
 * Finds a game's name and builds the address of its entry picture from its id and a size.
 */
import { GAME_NAMES } from '../../../framework/core/game-names'

export type EntrySize = 'Big' | 'Mid' | 'Small'

/** The games' names, and where their pictures are found. */
export const GameDef = {
  getGameName: (gameId: number): string | null => GAME_NAMES[gameId] ?? null,
  getEntrySizeByHeight: (height: number): EntrySize => (height > 380 ? 'Big' : height > 230 ? 'Mid' : 'Small'),
  // `Big` and `Mid` share the large picture: a height of 300 gives `Mid` and so the suffix "大".
  getEntryIconUrl: (gameId: number, size: EntrySize) =>
    `ui://hallBase/入口图标_${gameId}_${size === 'Small' ? '小' : '大'}`,
}
