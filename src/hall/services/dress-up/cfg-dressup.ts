/**
 * Numbers the kinds of dress-up that an item's `classid` can name.
 */
export namespace CfgDressup {
  export enum DressupClassid {
    HeadFrame = 1,
    CardFrame = 2,
    Scene = 3,
  }
}
