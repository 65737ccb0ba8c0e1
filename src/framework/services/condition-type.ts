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

/**
 * Gives the value of a name; null or undefined for an unknown name. The names come from the operator's texts, so a
 * resolver must only look them up and never run them as code.
 */
export type Resolver = (name: string) => ResolvedValue | null | undefined

/** What the name "value" stands for in an expression such as "value > 5". */
export interface ConditionContext {
  type?: ConditionType
  value?: number | string
}
