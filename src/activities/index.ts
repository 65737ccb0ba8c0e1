// Every activity, under its plug-in name. The configuration "pluginName" says which of them a player gets.

import { ActivityService } from '../framework/services/activity-service'
import { ActiveStarActivity } from './active-star/active-star-activity'
import { ActivityCenterActivity } from './activity-center/activity-center-activity'
import { ADSilverEggActivity } from './ad-silver-egg/ad-silver-egg-activity'
import { ADWelfareActivity } from './ad-welfare/ad-welfare-activity'
import { AdmissionGiftWinActivity } from './admission-gift/admission-gift-win-activity'
import { ComerWelfareActivity } from './comer-welfare/comer-welfare-activity'
import { CurrencyUpdateActivity } from './currency-update/currency-update-activity'
import { DailySurpriseActivity } from './daily-surprise/daily-surprise-activity'
import { EightWildsActivity } from './eight-wilds/eight-wilds-activity'
import { EightWildsGuideActivity } from './eight-wilds/eight-wilds-guide-activity'
import { ExchangeActivity } from './exchange/exchange-activity'
import { NewFirstRecharge } from './first-recharge/new-first-recharge'
import { NewFirstRechargeWeekCardActivity } from './first-recharge/week-card-activity'
import { GreatRebateActivity } from './great-rebate/great-rebate-activity'
import { HourlyBenefitsActivity } from './hourly-benefits/hourly-benefits-activity'
import { InfinitePlayActivity } from './infinite-play/infinite-play-activity'
import { LuckSignActivity } from './luck-sign/luck-sign-activity'
import { MessageActivity } from './message/message-activity'
import { NewMonthCardActivity, OldMonthCardActivity } from './month-cards/month-card-activities'
import { NewUserSupplementActivity } from './new-user-supplement/new-user-supplement-activity'
import { NewVersionPerksActivity } from './new-version-perks/new-version-perks-activity'
import { PiggyBankActivity } from './piggy-bank/piggy-bank-activity'
import { ReplayActivity } from './replay/replay-activity'
import { SettingActivity } from './setting/setting-activity'
import { KnapsackActivity } from './shortcuts/knapsack-activity'
import { ServiceActivity } from './shortcuts/service-activity'
import { SuperSaverHpBeanActivity } from './super-saver/super-saver-hp-bean-activity'
import { TaskActivity } from './task/task-activity'
import { WelfareCenterActivity } from './welfare-center/welfare-center-activity'

// These calls run when the module is imported, so the import has to come before anything looks up
// an activity by name. The string is what counts: a class can be renamed freely, but a changed
// string no longer matches a configuration that uses the old one.
ActivityService.register('ActiveStar', ActiveStarActivity)
ActivityService.register('AdmissionGift', AdmissionGiftWinActivity)
ActivityService.register('ComerWelfare', ComerWelfareActivity)
ActivityService.register('DailySurprise', DailySurpriseActivity)
// This string is also the first argument of `entryOf` beside the class, as it is for
// `InfinitePlay`, `HourlyBenefits` and `NewFirstRechargeWeekCard`. A new name has to be given in
// both places.
ActivityService.register('GreatRebate', GreatRebateActivity)
ActivityService.register('InfinitePlay', InfinitePlayActivity)
// The two month card classes come from one module but have unlike names here: this one is the old
// card, and `MonthCard` is the new one.
ActivityService.register('LimitTimeAristocrat', OldMonthCardActivity)
ActivityService.register('LuckSign', LuckSignActivity)
ActivityService.register('MonthCard', NewMonthCardActivity)
// The pack and its week card are registered separately, so a configuration has to name each of
// them. This is the one class here without the suffix `Activity`.
ActivityService.register('NewFirstRecharge', NewFirstRecharge)
ActivityService.register('NewFirstRechargeWeekCard', NewFirstRechargeWeekCardActivity)
ActivityService.register('NewUserSupplement', NewUserSupplementActivity)
ActivityService.register('NewVersionPerks', NewVersionPerksActivity)
ActivityService.register('SuperSaverHpBean', SuperSaverHpBeanActivity)
ActivityService.register('Task', TaskActivity)
ActivityService.register('Replay', ReplayActivity)
// The guide below is an activity in its own right, with its own name, although it shares a folder
// with this one.
ActivityService.register('EightWilds', EightWildsActivity)
ActivityService.register('EightWildsGuide', EightWildsGuideActivity)
ActivityService.register('PiggyBank', PiggyBankActivity)
ActivityService.register('CurrencyUpdate', CurrencyUpdateActivity)
// Despite its general name, `Activity` stands for the activity center alone.
ActivityService.register('Activity', ActivityCenterActivity)
ActivityService.register('WelfareCenter', WelfareCenterActivity)
// The name is spelled with `Ad` but the class with `AD`, here and in the next line. As strings the
// two differ, so a configuration must use the spelling of the name.
ActivityService.register('AdSilverEgg', ADSilverEggActivity)
ActivityService.register('AdWelfare', ADWelfareActivity)
ActivityService.register('HourlyBenefits', HourlyBenefitsActivity)
ActivityService.register('Exchange', ExchangeActivity)
ActivityService.register('Message', MessageActivity)
// This class and the one for `Service` come from the `shortcuts` folder, so neither has a folder
// named after it.
ActivityService.register('Knapsack', KnapsackActivity)
ActivityService.register('Service', ServiceActivity)
// A new activity needs its import above and a call here; the import alone doesn't register it.
ActivityService.register('Setting', SettingActivity)
