import { randomShare } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { host } from '../../platform/host/host'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'

export interface Share {
  title: string
  /** The parameters with which the app starts when a friend opens the shared link. */
  query?: string
  imageUrl?: string
}

export const sharePictureUrl = (image: string): string =>
  `${AppConfigMgr.instance.getHotUpdateUrl()}/cloud/share/${image}`

const pictures = new Map<string, Promise<string>>()

/**
 * Downloads a picture for a share of this `kind`, once, and gives the picture's path. If the download fails, gives '',
 * and the next call tries again.
 */
export async function sharePicture(kind: string): Promise<string> {
  const coming =
    pictures.get(kind) ??
    new Promise<string>((resolve) =>
      TOVI.Service.instance().downloadFile({
        url: sharePictureUrl(randomShare(kind).image),
        success: ({ statusCode, tempFilePath }) => resolve(statusCode === 200 ? tempFilePath : ''),
        fail: () => resolve(''),
      }),
    )
  pictures.set(kind, coming)
  const path = await coming
  if (!path) pictures.delete(kind)
  return path
}

/**
 * Shares `what` through the host. In a browser, which can't share, the player gets a link that he can send to his
 * friends.
 */
export async function share(what: Share): Promise<void> {
  TOVI.Service.instance().share(what)
  const { address } = host.facts
  if (!address) return
  const query = what.query ? `?${what.query}` : ''
  if (await host.actions.copyText(`${what.title} ${address}${encodeURI(query)}`)) toast('链接已复制，快去发给好友吧')
  else
    AppEmbedModule.instance.showAlert(`无法复制链接，请转告好友：\n${what.title}\n${address}${query}`, { buttonMod: 1 })
}
