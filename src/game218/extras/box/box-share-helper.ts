import { randomShare } from '../../../framework/core/texts'
import { share, sharePicture } from '../../../hall/common/share'

export const BoxShareHelper = {
  /** The length as in "8局": one that is played up to a level has no number for the operator's words. */
  async shareBoxInvite(boxId: number, length: string): Promise<void> {
    const title = randomShare('box')
      .title.replace(/\$\{boxId\}/g, String(boxId))
      .replace(/\$\{totalRound\}局?/g, length)
    const imageUrl = await sharePicture('box')
    await share({ title, query: `boxId=${boxId}&loginUserSource=包厢邀请`, ...(imageUrl && { imageUrl }) })
  },
}
