import { configMgr } from '../../../framework/managers/config-mgr'

export interface HonoraryTitle {
  name: string
  level: number
  /** The paths of the badge's two pictures, such as "honoraryTitle/name.png". */
  icon?: string
  star?: string
  /** The lowest and the highest score with which a player has this title. */
  score: [number, number]
}

/**
 * An item that changes the player's score: "scoreZero" sets a negative score to 0, "doubleScore" doubles the points he
 * wins.
 */
export interface RelatedItem {
  id: number
  name: string
  imageId: number
  intro: string
  useType: 'scoreZero' | 'doubleScore'
  mallId: number
  /**
   * The id of the item whose expiry date tells how long the effect lasts. If `source` is left out, this is the item
   * itself.
   */
  source?: number
}

interface CfgHonorary {
  levels?: HonoraryTitle[]
  relatedItems?: RelatedItem[]
}

const config = () => configMgr.getConfig<CfgHonorary>('honorary')

/**
 * Reads the operator's lists of honorary titles, which players get for their score, and of items that change the score.
 */
export class HonoraryTitleMgr {
  static readonly instance = new HonoraryTitleMgr()

  getHonoraryTitleByScore(score: number): HonoraryTitle | null {
    return config()?.levels?.find(({ score: [lowest, highest] }) => lowest <= score && score <= highest) ?? null
  }

  getHonoraryRelatedItems(): RelatedItem[] {
    return config()?.relatedItems ?? []
  }
}
