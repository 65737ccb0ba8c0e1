import type { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'

/** The check boxes under a private room's rules. Unlike the rules, they aren't stored for the player's next room. */
export class BoxIpRuleComp {
  constructor(private readonly panel: UiComponent) {
    const tips = panel.getController('showTips')
    panel.getChild('btn_Tips')?.onClick(() => tips?.select(1 - tips.selectedIndex))
  }

  /** The options that the server sends to everybody at the table. */
  get option(): string {
    return `RealTimeVoice=${this.tick('btn_Speech')},OpenLiPai=${this.tick('btn_Lipai')}`
  }

  get playWithJinGong(): string {
    return `playWithJinGong=${this.tick('btn_jinggong')}`
  }

  get enableIpReport(): boolean {
    return this.tick('btn_Ip') === 1
  }

  private tick(name: string): 0 | 1 {
    return this.panel.getChild<UiButton>(name)?.selected ? 1 : 0
  }
}
