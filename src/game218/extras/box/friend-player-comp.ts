import { FuiComp } from '../../../framework/ui/fui-comp'
import { headUrl } from '../../../hall/common/head-url'
import { UiLoader } from '../../../platform/ui/loader'
import type { HandEndPlayer } from '../../client/settlement'

/** One player's panel in the final standings. The panel looks like a playing card, which lies face up for a winner. */
export class FriendPlayerComp extends FuiComp {
  private readonly ui = this.parts({ 'headIcon.icon': UiLoader })

  set player(player: HandEndPlayer) {
    const { name, id, totalScore } = player
    this.setPage('result', totalScore > 0 ? 'won' : 'other')
    this.setText('name', name)
    this.setText('id', id || '')
    this.setText('totalScore', totalScore > 0 ? `+${totalScore}` : totalScore)
    this.ui['headIcon.icon'].url = headUrl(player)
  }
}
