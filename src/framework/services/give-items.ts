/** What the operator's files give: of an item its id and how many, of a currency the amount. */
export interface GiveItem {
  item_type: number
  item_param1?: number
  item_param2?: number
  item_name?: string
  /** Where the parameters say no amount. */
  item_count?: number
}

/** The same in the answers of the operator's server. */
export interface GrantedItem {
  give_item_name?: string
  give_item_type: number
  give_item_param1?: number
  give_item_param2?: number
  /** What a random amount came to. */
  give_item_param4?: number
  give_item_count?: number
  /** The count's name in some answers. */
  give_count?: number
}
