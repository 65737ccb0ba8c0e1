import { logger } from '../../framework/core/logger'
import { type LinkHandler, type LinkParams, UrlCommond } from './url-commond'

export interface Link {
  command: string
  params: LinkParams
}

/**
 * The result has no prototype, so that a key in a link, such as "constructor", can't be mistaken for a built-in
 * property.
 */
function parseQuery(query: string): LinkParams {
  const params: Record<string, string> = Object.create(null)
  for (const pair of query.split('&')) {
    const [key, value] = pair.split('=')
    // Leaves out a value such as "%s", which is a placeholder that nobody has filled in.
    if (key && value !== undefined && !/^%[sd]$/.test(value))
      params[decodeURIComponent(key)] = decodeURIComponent(value)
  }
  return params
}

/** Opens links such as "qzgame://goto_game?gameid=main". Many of them come from servers and from web pages. */
export class LinkJumper {
  private readonly form: RegExp

  constructor(
    scheme: string,
    private readonly commands: Readonly<Record<string, LinkHandler>>,
  ) {
    this.form = new RegExp(`^${scheme}://([^?]+)(?:\\?(.*))?$`, 's')
  }

  /** Splits a link into its command and its parameters. Returns null if the text isn't a link. */
  parseUrl(url: string): Link | null {
    const [, command, query = ''] = this.form.exec(url) ?? []
    try {
      if (command) return { command, params: parseQuery(query) }
    } catch {
      // `parseQuery` throws if the link contains a broken escape, such as "%E4%".
    }
    logger.warn('[UrlJumper] Invalid URL format:', url)
    return null
  }

  jump(url: string): void {
    const link = this.parseUrl(url)
    if (!link) return
    const { command, params } = link
    const handler = Object.hasOwn(this.commands, command) ? this.commands[command] : undefined
    if (handler) this.open(handler, params).catch((error) => logger.error('[UrlJumper] 跳转失败:', url, error))
    else logger.warn(`[UrlJumper] No handler found for command: ${command}`)
  }

  private async open(handler: LinkHandler, params: LinkParams): Promise<void> {
    await handler(params)
  }
}

export const UrlJumper = new LinkJumper('qzgame', UrlCommond)
