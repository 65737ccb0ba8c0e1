export type ComerTab = 'signin' | 'task' | 'gift'

/** The bus events between the welfare window and its tabs. */
export const ComerWelfareEvent = {
  Close: 'ComerWelfare_Close',
  CloseSilent: 'ComerWelfare_CloseSilent',
  GetReward: 'ComerWelfare_GetReward',
  ChangeTab: 'ComerWelfare_ChangeTab',
} as const

declare module '../../net/core/mvc' {
  interface BusEvents {
    ComerWelfare_Close: undefined
    ComerWelfare_CloseSilent: undefined
    ComerWelfare_GetReward: undefined
    ComerWelfare_ChangeTab: ComerTab
  }
}
