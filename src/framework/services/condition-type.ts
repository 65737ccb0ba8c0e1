/** How two values are compared. */
export enum ConditionType {
  Version = 1,
  Number = 2,
  Time = 3,
  String = 4,
}

export interface ResolvedValue {
  value: number | string
  type: ConditionType
}

/** Tells what a name stands for, by look-up only; nothing for an unknown name. */
export type Resolver = (name: string) => ResolvedValue | null | undefined

/** What the word "value" stands for. */
export interface ConditionContext {
  type?: ConditionType
  value?: number | string
}
