/** How the lobby counts an item that a player has: by number or by time. */
export const ItemCountType = {
  COUNT: 0,
  TIME: 1,
  SINGLE_TIME: 2,
  SPECIFY: 3,
  DAILY: 4,
  WEEK: 5,
  MONTH: 6,
  SUM_DAY: 7,
}

export interface ItemEffect {
  id: number
  limit: number
  value: number
}

/** The description of an item, the same for all players. */
export class ItemPrototype {
  itemId = 0
  /** The item whose picture and name are used when this item has none. */
  rawItemId = 0
  gameId = 0
  status = 0
  type = 0
  classId = 0
  subclassId = 0
  itemLevel = 0
  name = ''
  intro = ''
  scheme = ''
  imageId = 0
  thumbImagePath = ''
  imagePath = ''
  countType = ItemCountType.COUNT
  validity = 0
  /** Where the item is worn; 0 for an item that can't be worn. */
  equipSlotId = 0
  charm = 0
  effect1Id = 0
  effect1Limit = 0
  effect1Value = 0
  effect2Id = 0
  effect2Limit = 0
  effect2Value = 0
  effect3Id = 0
  effect3Limit = 0
  effect3Value = 0
  maxEffectTimes = 0
  effectPeriodType = 0
  effectPeriodValue = 0

  constructor(options?: ItemOptions) {
    if (options) this.fromOptions(options)
  }

  fromOptions(options: ItemOptions): void {
    for (const key of Object.keys(this) as (keyof ItemOptions)[])
      if (options[key] !== undefined && !withoutOption.has(key)) Object.assign(this, { [key]: options[key] })
  }

  isValid(): boolean {
    return this.itemId > 0
  }

  getActiveEffects(): ItemEffect[] {
    return [
      { id: this.effect1Id, limit: this.effect1Limit, value: this.effect1Value },
      { id: this.effect2Id, limit: this.effect2Limit, value: this.effect2Value },
      { id: this.effect3Id, limit: this.effect3Limit, value: this.effect3Value },
    ].filter((effect) => effect.id > 0)
  }

  isTimeLimited(): boolean {
    return ItemCountType.TIME <= this.countType && this.countType <= ItemCountType.SPECIFY
  }

  clone(): ItemPrototype {
    return Object.assign(new ItemPrototype(), this)
  }
}

const withoutOption = new Set<string>(['gameId', 'imageId', 'charm'])

type DataOf<T> = { [K in keyof T as T[K] extends (...args: never[]) => unknown ? never : K]: T[K] }
export type ItemOptions = Partial<Omit<DataOf<ItemPrototype>, 'gameId' | 'imageId' | 'charm'>>

export interface GivePackage {
  givePkgId?: number
  givePkgItem?: { giveItemType: number; param1: number; param2: number }[]
}

/** The description of a quest, the same for all players. */
export class QuestPrototype {
  logo = ''
  minLevel = 0
  level = 0
  questType = 0
  prevQuestId = 0
  nextQuestId = 0
  title = ''
  details = ''
  doQuestUrl = ''
  givePkgId = 0
  givePkg: GivePackage = {}
  timeLimitType = 0
  timeLimitValue = 0
  /** A text and a required count for each objective, up to six. */
  objectiveText: string[] = []
  reqEventCount: number[] = []
  sort = 0
  gameId = 0
  category: { categoryId?: number } = {}
  timeRange = ''
  questFlags = 0
  maxRepeatTimes = 0

  constructor(public questId: number) {}
}
