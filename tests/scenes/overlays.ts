import { AppEmbedModule } from '../../src/framework/ui/app-embed-module'
import type { Scenes } from './scene'

const shell = AppEmbedModule.instance

export default {
  question: () => shell.showAlert('金币不足，是否前往商城购买？', { buttonMod: 2, askDisturb: true }),
  rules: () => shell.showRules('四人两副牌，对家为一队。\n先出完牌的一方升级，打过A即获胜。'),
  toast: () => shell.showToast('房间号已复制'),
  waiting: () => shell.showWaiting(0, '正在进入房间', 10000, () => {}),
} satisfies Scenes
