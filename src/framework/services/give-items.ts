/**
 * A reward in the operator's files. For a currency, `item_param1` is the amount. For an item, `item_param1` is its id
 * and `item_param2` how many.
 */
export interface GiveItem {
  item_type: number
  item_param1?: number
  item_param2?: number
  item_name?: string
  /** The amount, if the parameters contain none. */
  item_count?: number
}

/** A reward in the answers of the operator's server. The parameters mean the same as in `GiveItem`. */
export interface GrantedItem {
  give_item_name?: string
  give_item_type: number
  give_item_param1?: number
  give_item_param2?: number
  /** The amount, if the server has chosen the reward at random. */
  give_item_param4?: number
  give_item_count?: number
  /** Another name of `give_item_count`, in some answers. */
  give_count?: number
}
