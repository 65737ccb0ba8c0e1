import type { UiComponent } from '../../platform/ui/component'
import { chain, killTweens } from '../../platform/ui/tween'

/** Seconds for which each text is shown. */
const SWITCH_INTERVAL = 3
/** Seconds between two times that the bubble swells and shrinks. */
const BREATH_INTERVAL = 4

/**
 * Shows the texts one after the other, again and again. If `isUrgent`, shows only the first text, and the bubble swells
 * and shrinks.
 */
export function speak(bubble: UiComponent, texts: readonly string[], isUrgent: boolean): void {
  killTweens(bubble)
  bubble.setScale(1)
  bubble.alpha = 1
  bubble.visible = texts.length > 0
  bubble.title = texts[0] ?? ''
  if (isUrgent) breathe(bubble)
  else if (texts.length > 1) turnTo(bubble, texts, 1)
}

const sized = (scale: number) => ({ scaleX: scale, scaleY: scale })

function turnTo(bubble: UiComponent, texts: readonly string[], index: number): void {
  chain(bubble)
    .wait(SWITCH_INTERVAL)
    .call(() => turnTo(bubble, texts, (index + 1) % texts.length))
    .to(0.12, { ...sized(0.92), alpha: 0.92 })
    .call(() => bubble.setText('title', texts[index]!))
    .to(0.16, { ...sized(1), alpha: 1 })
}

function breathe(bubble: UiComponent): void {
  chain(bubble).to(0.22, sized(0.92)).to(0.3, sized(1), { ease: 'quadInOut' })
  chain(bubble)
    .wait(BREATH_INTERVAL)
    .call(() => breathe(bubble))
}
