import { storage as texts } from '../../platform/engine/storage'
import { logger } from './logger'

/** Keeps values on the device, under the keys in `STGKEY`. */
export const storage = {
  /** Returns the stored value; the text itself if it isn't JSON; '' if nothing is stored. */
  getItem<T = unknown>(key: string): T | '' {
    const text = texts.get(key) ?? ''
    try {
      return JSON.parse(text)
    } catch {
      return text as T | ''
    }
  },

  /**
   * Stores `value`, or removes the key when `value` is undefined. If the device has no free space, the value isn't
   * stored, and the caller gets no error.
   */
  setItem(key: string, value: unknown): void {
    try {
      if (value === undefined) texts.remove(key)
      else texts.set(key, JSON.stringify(value))
    } catch (error) {
      logger.error('[Storage] 写入失败: ', key, error)
    }
  },
}
