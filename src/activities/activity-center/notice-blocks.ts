export interface Block {
  text: string
  align: 'left' | 'center' | 'right'
}

/** A block stands on lines of its own, so the breaks next to it are none of its neighbours'. */
const ALIGNED = /\n?\[align=(left|center|right)\](.*?)\[\/align\]\n?/s

/** The orange that operators write is too pale for paper. */
const ORANGE = /\[color=#FB6706\](.*?)\[\/color\]/gis

/** A notice as it lies on paper, cut where its alignment changes. */
export function noticeBlocks(content: string): Block[] {
  const [before = '', ...rest] = content.replace(ORANGE, '[b][color=#C4291F]$1[/color][/b]').split(ALIGNED)
  const blocks: Block[] = [{ text: before, align: 'left' }]
  while (rest.length > 0) {
    const [align, text = '', after = ''] = rest.splice(0, 3)
    blocks.push(
      { text, align: align === 'right' || align === 'center' ? align : 'left' },
      { text: after, align: 'left' },
    )
  }
  return blocks.filter(({ text }) => text)
}
