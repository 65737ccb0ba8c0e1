const NAMES: Record<number, string> = { 218: '翻簇', 202: '三人翻簇', 296: '四人麻将', 232: '争上游', 233: '象棋' }

export type EntrySize = 'Big' | 'Mid' | 'Small'

/** The games' names, and where their pictures are found. */
export const GameDef = {
  getGameName: (gameId: number): string | null => NAMES[gameId] ?? null,
  getEntrySizeByHeight: (height: number): EntrySize => (height > 380 ? 'Big' : height > 230 ? 'Mid' : 'Small'),
  getEntryIconUrl: (gameId: number, size: EntrySize) =>
    `ui://hallBase/入口图标_${gameId}_${size === 'Small' ? '小' : '大'}`,
}
