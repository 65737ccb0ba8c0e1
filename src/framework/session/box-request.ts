import { EVT } from '../core/evt'
import { AppEmbedModule } from '../ui/app-embed-module'
import { toast } from '../ui/tell'
import { Lifetime } from './lifetime'

const SOURCE = 'create-box'
/** Milliseconds until the wait shows, and until no answer is expected any more. */
const UNSEEN = 300
const PATIENCE = 8000

/** A wish for a new private room, until the lobby has answered it. A second one would give up the first one's room. */
export class BoxRequest {
  private life: Lifetime | null = null

  get isOpen(): boolean {
    return this.life !== null
  }

  begin(): void {
    this.end()
    this.life = new Lifetime()
    AppEmbedModule.instance.showWaiting(UNSEEN, '正在创建房间...', 0, null, false, 0, SOURCE)
    this.life.add(() => AppEmbedModule.instance.hideWaiting(SOURCE))
    const end = () => this.end()
    // Who logs in anew gets no answer to what he asked for before.
    this.life.first({ [EVT.QBoxCreateSuc]: end, [EVT.QBoxCreateFail]: end, [EVT.PlazaInited]: end })
    this.life.after(PATIENCE, () => {
      this.end()
      toast('网络异常，请稍后重试')
    })
  }

  end(): void {
    this.life?.end()
    this.life = null
  }
}
