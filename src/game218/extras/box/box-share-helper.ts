import { randomShare } from '../../../framework/core/texts'
import { share, sharePicture } from '../../../hall/common/share'

export const BoxShareHelper = {
  async shareBoxInvite(boxId: number, totalRound: number): Promise<void> {
    const values: Record<string, number> = { boxId, totalRound }
    const title = randomShare('box').title.replace(/\$\{(boxId|totalRound)\}/g, (_, key: string) => `${values[key]}`)
    const imageUrl = await sharePicture('box')
    await share({ title, query: `boxId=${boxId}&loginUserSource=包厢邀请`, ...(imageUrl && { imageUrl }) })
  },
}
