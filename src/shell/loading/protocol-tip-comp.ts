import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { UiComponent } from '../../platform/ui/component'
import { UiLoader } from '../../platform/ui/loader'
import { UiText } from '../../platform/ui/text'
import { TOVI } from '../../sdk/core/service'

export type DocumentType = 'useragreement' | 'privacy'

const LINES_IN_FIELD = 10
const FIELDS_IN_STEP = 3
const EDGE_LINE = 24
const STYLE = { font: 'HMSANSSC', size: 22, leading: 6, color: '#61698C', fit: 'wrap' } as const

function pathOf(type: DocumentType): string {
  if (type === 'useragreement') return 'protocol/useragreement'
  return TOVI.Service.instance().channel().toLowerCase() === 'honor' ? 'protocol/privacy_honor' : 'protocol/privacy'
}

/** The text of a document, null if it can't be loaded. */
async function loadDocument(type: DocumentType): Promise<string | null> {
  try {
    const service = getService('ResService')
    return (await service?.load(pathOf(type), 'text'))?.text ?? null
  } catch (error) {
    logger.error('[ProtocolTipComp] 协议文本加载失败: ', type, error)
    return null
  }
}

/**
 * How many line feeds stand at the beginning and at the end of a text. A text field comes out too low for such a text,
 * so `addField` makes the field higher.
 */
const edgeLines = (text: string) => (/^\n*/.exec(text)?.[0].length ?? 0) + (/[^\n](\n+)$/.exec(text)?.[1]?.length ?? 0)

/** Shows the packaged text of the user agreement or of the privacy policy. */
export class ProtocolTipComp extends FuiWinComp {
  static readonly PACKS = ['fui/base', { bundle: 'hallMini', path: 'fui/hallMini' }]
  static readonly MAIN_PACK = 'hallMini'
  static readonly MAIN_NAME = 'ProtocolTipComp'

  private readonly ui = this.parts({ title: UiLoader, content: UiComponent, bg: UiComponent })

  /** Loads both documents ahead, so that they open at once. */
  static async preloadProtocolTexts(): Promise<void> {
    await Promise.all([loadDocument('useragreement'), loadDocument('privacy')])
  }

  static async openProtocol(type: DocumentType): Promise<void> {
    try {
      const win = await ProtocolTipComp.mountToRoot(false, { isModal: true })
      await win.setProtocolType(type)
    } catch (error) {
      logger.error('[ProtocolTipComp] 挂载失败', error)
    }
  }

  protected override registEvents(): void {
    this.ui.bg.getChild('btn_close')?.onClick(this.closeWin, this)
  }

  async setProtocolType(type: DocumentType): Promise<void> {
    this.ui.title.url = `ui://hallMini/${type === 'useragreement' ? 'user_agreement_title' : 'privacy_title'}`
    const text = await loadDocument(type)
    if (text === null || !this.isAlive) return
    this.ui.content.removeChildren(true)
    this.addLines(text.replaceAll('\r\n', '\n').split('\n'))
  }

  /** Adds only a few fields at a time, so that the app doesn't freeze while it shows a long document. */
  private addLines(lines: string[]): void {
    for (let i = 0; i < FIELDS_IN_STEP && lines.length > 0; i++)
      this.addField(lines.splice(0, LINES_IN_FIELD).join('\n'))
    if (lines.length > 0) this.scheduleOnce(0, () => this.addLines(lines))
  }

  private addField(text: string): void {
    const { content } = this.ui
    const field = new UiText()
    field.width = content.width
    field.setUp(text, STYLE, 'height')
    field.height += EDGE_LINE * edgeLines(text)
    content.addChild(field)
  }
}
