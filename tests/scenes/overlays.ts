/*
 * Opens the app's general overlays one at a time with fixed texts, mostly through the one
 * AppEmbedModule instance, and passes callbacks that do nothing, since the scenes wait for no
 * answer.
 */
import { AppEmbedModule } from '../../src/framework/ui/app-embed-module'
import { DownloadComp } from '../../src/shell/loading/download-comp'
import type { Scenes } from './scene'

const shell = AppEmbedModule.instance

export default {
  question: () =>
    shell.showAlert('是否使用[color=#FB6706]60Z币[/color]购买[color=#FB6706]120万金币[/color]？', {
      buttonMod: 2,
      askDisturb: true,
    }),
  rules: () => shell.showRules('四人两副牌，对家为一队。\n先出完牌的一方升级，打过A即获胜。'),
  download: () => DownloadComp.show(218, () => {}),
  toast: () => shell.showToast('房间号已复制'),
  waiting: () => shell.showWaiting(0, '正在进入房间', 10000, () => {}),
} satisfies Scenes
