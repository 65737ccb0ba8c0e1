import { packageOf } from './grant'
import { type MallSeed, PRICE } from './mall-seed'
import { cardPacks } from './month-cards'
import { offers } from './offers'
import { bankPacks } from './piggy-banks'
import { prizes, shop } from './shop'
import { vipPacks } from './vip'

/** The parts of the mall, which are called instances: their ids, and what each of them sells. */
const instances: { id: number; items: MallSeed[] }[] = [
  { id: 35005, items: shop },
  { id: 36016, items: prizes },
  { id: 31003, items: cardPacks },
  { id: 35006, items: [...offers, ...bankPacks, ...vipPacks] },
]

const byId = new Map(
  instances.flatMap(({ id: instance, items }) => items.map((item) => [item.id, { instance, item }] as const)),
)

export const mallItem = (id: number): MallSeed | undefined => byId.get(id)?.item

export const mallItems = (instance: number): MallSeed[] => instances.find(({ id }) => id === instance)?.items ?? []

/** The instance of the mall that sells an item; 0 when none does. */
export const instanceOf = (id: number): number => byId.get(id)?.instance ?? 0

/** In the content files, this number marks a limit that starts again every day. */
const CALENDAR_DAY = 2

function limitsOf({ limit: [times, period] = [0, 'ever'] }: MallSeed) {
  return period === 'day'
    ? { purchase_limit_times: times, limit_purchase_period_type: CALENDAR_DAY, purchase_total_limit_times: 0 }
    : { purchase_limit_times: 0, limit_purchase_period_type: 0, purchase_total_limit_times: times }
}

export const mallRecord = (item: MallSeed, sort = 0) => ({
  item_id: item.id,
  display_name: item.name,
  display_desc: item.name,
  status: 1,
  sort,
  item_type: 2,
  givepkg: packageOf(item.gives),
  taxonomy: item.tags ?? [],
  price_type: PRICE[item.price[0]],
  price: item.price[1],
  cert_item_id: item.paidWith ?? 0,
  ...(item.bonus && { discount_givepkg: packageOf(item.bonus.gives), discountable_times: item.bonus.times }),
  image_path: item.picture ?? '',
  sale_target: 0,
  ...limitsOf(item),
})

export const mallInstances = () => instances.map(({ id }) => ({ id }))

export const mallFiles = () =>
  instances.map(({ id, items }) => [`mall/mall_instance_${id}.json`, items.map(mallRecord)] as const)
