const LABELS = ['', 'A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K']

export const isRank = (value: number): boolean => value >= 1 && value <= 13

/** The text for a level, such as "A" or "10"; '' if `rank` isn't a rank. */
export const levelLabel = (rank = 0): string => LABELS[rank] ?? ''
