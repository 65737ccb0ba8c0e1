import { randomShare } from '../../../framework/core/texts'
import { share, sharePicture } from '../../../hall/common/share'

export const BoxShareHelper = {
  /**
   * Invites friends to a private room. `length` says how long the room plays, such as "8局" (8 hands), or up to which
   * level. The title of the invitation has the placeholder `${totalRound}` for this text.
   */
  async shareBoxInvite(boxId: number, length: string): Promise<void> {
    const title = randomShare('box')
      .title.replace(/\$\{boxId\}/g, String(boxId))
      .replace(/\$\{totalRound\}局?/g, length)
    const imageUrl = await sharePicture('box')
    await share({ title, query: `boxId=${boxId}&loginUserSource=包厢邀请`, ...(imageUrl && { imageUrl }) })
  },
}
