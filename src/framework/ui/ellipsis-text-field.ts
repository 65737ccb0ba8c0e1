import type { UiText } from '../../platform/ui/text'

const ELLIPSIS = '...'

/** Writes texts into a text field. A text that is too long for the field is cut, and ends with "...". */
export class EllipsisTextField {
  private readonly width: number
  private readonly height: number

  constructor(private readonly field: UiText) {
    field.autoSize = 'none'
    this.width = field.width
    this.height = field.height
  }

  set text(text: string) {
    this.field.text = this.cut(text)
  }

  private cut(text: string): string {
    const { field, width } = this
    const lines = field.singleLine ? 1 : Math.max(1, Math.floor(this.height / (field.fontSize + field.leading)))
    if (field.measure(text) <= width * lines) return text
    // A line may wrap before its right edge, so keep a quarter of a line in reserve.
    const room = width * lines - width / 4
    const letters = [...text]
    for (let count = letters.length - 1; count > 0; count--) {
      const candidate = letters.slice(0, count).join('') + ELLIPSIS
      if (field.measure(candidate) <= room) return candidate
    }
    return ''
  }
}
