/** A seat as the player sees it. */
export enum ViewId {
  ME = 0,
  RIGHT = 1,
  TOP = 2,
  LEFT = 3,
}

/** A seat as the server numbers it, 0 to 3. The type accepts plain numbers, but no `View`. */
export type Chair = number & { readonly countedAs?: 'chair' }
/** A seat as the player sees it, one of `ViewId`. The type accepts plain numbers, but no `Chair`. */
export type View = number & { readonly countedAs?: 'view' }

export const VIEWS: readonly ViewId[] = [ViewId.ME, ViewId.RIGHT, ViewId.TOP, ViewId.LEFT]
