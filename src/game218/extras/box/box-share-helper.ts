import { randomShare } from '../../../framework/core/texts'
import { share, sharePicture } from '../../../hall/common/share'

export const BoxShareHelper = {
  /**
   * Invites friends to a private room. `length` is how long the room plays: "8局" (8 hands), or the level up to which it
   * plays. In the title it replaces `${totalRound}` together with a 局 that follows.
   */
  async shareBoxInvite(boxId: number, length: string): Promise<void> {
    const title = randomShare('box')
      .title.replace(/\$\{boxId\}/g, String(boxId))
      .replace(/\$\{totalRound\}局?/g, length)
    const imageUrl = await sharePicture('box')
    await share({ title, query: `boxId=${boxId}&loginUserSource=包厢邀请`, ...(imageUrl && { imageUrl }) })
  },
}
