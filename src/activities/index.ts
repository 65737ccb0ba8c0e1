// Every activity, under its plug-in name. The configuration "pluginName" says which of them a player gets.

import { ActivityService } from '../framework/services/activity-service'
import { AdmissionGiftWinActivity } from './admission-gift/admission-gift-win-activity'
import { DailySurpriseActivity } from './daily-surprise/daily-surprise-activity'
import { NewFirstRecharge } from './first-recharge/new-first-recharge'
import { NewFirstRechargeWeekCardActivity } from './first-recharge/week-card-activity'
import { GreatRebateActivity } from './great-rebate/great-rebate-activity'
import { InfinitePlayActivity } from './infinite-play/infinite-play-activity'
import { NewMonthCardActivity, OldMonthCardActivity } from './month-cards/month-card-activities'
import { NewUserSupplementActivity } from './new-user-supplement/new-user-supplement-activity'
import { SuperSaverHpBeanActivity } from './super-saver/super-saver-hp-bean-activity'

ActivityService.register('AdmissionGift', AdmissionGiftWinActivity)
ActivityService.register('DailySurprise', DailySurpriseActivity)
ActivityService.register('GreatRebate', GreatRebateActivity)
ActivityService.register('InfinitePlay', InfinitePlayActivity)
ActivityService.register('NewUserSupplement', NewUserSupplementActivity)
ActivityService.register('SuperSaverHpBean', SuperSaverHpBeanActivity)
ActivityService.register('NewFirstRecharge', NewFirstRecharge)
ActivityService.register('NewFirstRechargeWeekCard', NewFirstRechargeWeekCardActivity)
ActivityService.register('MonthCard', NewMonthCardActivity)
ActivityService.register('LimitTimeAristocrat', OldMonthCardActivity)
