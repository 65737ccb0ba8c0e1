/*
 * Types for chromium.mjs, where findChromium throws if no browser is found.
 */
import type { Browser } from 'playwright-core'

export function findChromium(): string
export function launchChromium(): Promise<Browser>
