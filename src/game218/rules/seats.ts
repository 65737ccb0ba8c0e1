/** A seat as the player sees it. */
export enum ViewId {
  ME = 0,
  RIGHT = 1,
  TOP = 2,
  LEFT = 3,
}

/** A seat as the server counts them. A plain number passes for it, a view doesn't. */
export type Chair = number & { readonly countedAs?: 'chair' }
/** A seat as the player sees it, one of `ViewId`. A plain number passes for it, a chair doesn't. */
export type View = number & { readonly countedAs?: 'view' }

export const VIEWS: readonly ViewId[] = [ViewId.ME, ViewId.RIGHT, ViewId.TOP, ViewId.LEFT]
