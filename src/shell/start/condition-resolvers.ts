import { define } from '../../framework/core/define'
import { serverTime } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import { ConditionType, ConditionUtils, type ResolvedValue } from '../../framework/services/condition-utils'
import { host } from '../../platform/host/host'
import { AppConfigMgr } from '../common/app-config-mgr'

const text = (value: string | undefined): ResolvedValue => ({ value: value ?? '', type: ConditionType.String })
const number = (value: number): ResolvedValue => ({ value, type: ConditionType.Number })
const time = (value: number): ResolvedValue => ({ value, type: ConditionType.Time })

const app = () => AppConfigMgr.instance.getAppConfig()
const channel = () => text(app().channel)
const version = () => text(define.Version)
const gold = () => number(mySelf.zb)
const coins = () => number(mySelf.happybean)

/** The variables that can stand in an operator's conditions. */
const VARIABLES: Record<string, () => ResolvedValue> = {
  appversion: () => ({ value: define.Version, type: ConditionType.Version }),
  spm: () => text(app().spm),
  channel,
  appchannel: channel,
  app_channel_white: channel,
  app_channel_black: channel,
  resversion: version,
  hotupdate: version,
  os: () => text(host.facts.os),
  zb_count_range: gold,
  zb_count: gold,
  hb_count_range: coins,
  hb_count: coins,
}

/** The time of the last payment for a player who has never paid: 1 January 2020 in China, in seconds. */
const LONG_AGO = 1577808000
const now = () => time(serverTime)
const longAgo = () => time(LONG_AGO)

/**
 * The values of missing labels. Labels are the operator's facts about a player, such as the time of his last payment. A
 * missing label that isn't in this table counts as "0".
 */
const MISSING_LABELS: Record<string, () => ResolvedValue> = {
  PT_USER_LAST_LOGIN_TIME_I: now,
  PT_USER_REGISTER_TIME_I: now,
  PT_USER_LAST_LOGIN_TIME_1D_1D_D_O: now,
  PT_LAST_PAY_DATETIME_HT_1D_D_O: longAgo,
  PT_GOLD_LAST_PAY_DATETIME_HT_1D_D_O: longAgo,
}

function labelOf(name: string): ResolvedValue {
  const value = mySelf.tag[name] as number | string | undefined
  if (value == null) return Object.hasOwn(MISSING_LABELS, name) ? MISSING_LABELS[name]!() : text('0')
  return { value, type: /DATE|TIME/.test(name) ? ConditionType.Time : ConditionType.Number }
}

export function initResolvers(): void {
  ConditionUtils.setVarResolver((name) => (Object.hasOwn(VARIABLES, name) ? VARIABLES[name]!() : undefined))
  ConditionUtils.setLabelResolver(labelOf)
}
