import { randomShare } from '../../../framework/core/texts'
import { share, sharePicture } from '../../../hall/common/share'

export const BoxShareHelper = {
  /**
   * Invites friends to a private room. `length` is a text such as "8局". It replaces the operator's whole placeholder,
   * because a set that is played up to a level has no number of hands.
   */
  async shareBoxInvite(boxId: number, length: string): Promise<void> {
    const title = randomShare('box')
      .title.replace(/\$\{boxId\}/g, String(boxId))
      .replace(/\$\{totalRound\}局?/g, length)
    const imageUrl = await sharePicture('box')
    await share({ title, query: `boxId=${boxId}&loginUserSource=包厢邀请`, ...(imageUrl && { imageUrl }) })
  },
}
