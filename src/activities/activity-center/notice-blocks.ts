export interface Block {
  text: string
  align: 'left' | 'center' | 'right'
}

/**
 * Matches a text between [align] tags, with the line breaks before and after the tags. The text is shown as a block of
 * its own, so these line breaks would add empty lines.
 */
const ALIGNED = /\n?\[align=(left|center|right)\](.*?)\[\/align\]\n?/s

/**
 * Matches the text that operators write in orange. Orange is too pale on the notice's background, so this text becomes
 * bold and red.
 */
const ORANGE = /\[color=#FB6706\](.*?)\[\/color\]/gis

/** Splits a notice into blocks of the same alignment. */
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
