import { configMgr } from '../../../framework/managers/config-mgr'

export interface HonoraryTitle {
  name: string
  level: number
  /** Pictures, as "honoraryTitle/name.png". */
  icon?: string
  star?: string
  /** The lowest and the highest. */
  score: [number, number]
}

/** An item that acts on the score. */
export interface RelatedItem {
  id: number
  name: string
  imageId: number
  intro: string
  useType: 'scoreZero' | 'doubleScore'
  mallId: number
  /** The item whose expiry tells how long it works. */
  source?: number
}

interface CfgHonorary {
  levels?: HonoraryTitle[]
  relatedItems?: RelatedItem[]
}

const config = () => configMgr.getConfig<CfgHonorary>('honorary')

/** The titles that scores earn. */
export class HonoraryTitleMgr {
  static readonly instance = new HonoraryTitleMgr()

  getHonoraryTitleByScore(score: number): HonoraryTitle | null {
    return config()?.levels?.find(({ score: [lowest, highest] }) => lowest <= score && score <= highest) ?? null
  }

  getHonoraryRelatedItems(): RelatedItem[] {
    return config()?.relatedItems ?? []
  }
}
