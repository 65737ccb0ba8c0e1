/*
 * Stands in for the features of a mini-game host with fixed answers, so that callers need no check
 * of their own for the platform. Most operations do nothing or return an empty or negative value,
 * and two report failure through the caller's callback. Nothing here keeps state, so the methods
 * can be called in any order.
 */
import type { Fail } from './sdk-types'

interface Rect {
  left: number
  top: number
  right: number
  bottom: number
  width: number
  height: number
}

interface Answer {
  success?(): void
  fail?: Fail
}

/**
 * The operations that a mini-game host (an app inside which small games run) would provide. This app runs in none, so
 * each operation answers as if the device lacked the feature.
 */
export class MiniGameHost {
  /**
   * The callbacks are ignored: neither success nor fail is called, so a caller must not wait for
   * one of them.
   */
  navigateToMiniProgram(_target: { appId: string; path?: string }, _callbacks?: Answer): void {}
  share(_options: { title?: string; query?: string; imageUrl?: string }, ..._more: unknown[]): void {}
  showShareMenu(..._options: unknown[]): void {}
  /**
   * Callers have to test for undefined before they post a message or draw the canvas.
   */
  getOpenDataContext(): { postMessage(message: unknown): void; canvas: HTMLCanvasElement } | undefined {
    return undefined
  }
  /** Always fails, because the app doesn't run in a mini-game host, which would download the file. */
  downloadFile(options: {
    url: string
    success?(result: { statusCode: number; tempFilePath: string }): void
    fail?(): void
  }): void {
    // Called synchronously, before downloadFile returns, so anything that fail uses must be set up
    // beforehand.
    options.fail?.()
  }

  setSpm(_position: unknown): void {}
  dataLogin(_userId?: unknown): void {}
  getOrderParam(..._options: unknown[]): void {}
  createCanvas(..._options: unknown[]): void {}
  saveImageToTempFileSync(..._options: unknown[]): string {
    return ''
  }

  hasVoiceChat(): boolean {
    return false
  }
  joinVoiceChat(_options?: unknown): void {}
  exitVoiceChat(): void {}
  updateVoIPChatMuteConfig(_config?: unknown, _callbacks?: Answer): void {}

  updateUserInfo(_style?: unknown, _callbacks?: Answer): void {}
  destroyUserInfoButton(): void {}
  /**
   * Resolves with undefined instead of rejecting, so a caller needs a check and not a catch.
   */
  async getSystemUserInfo(): Promise<{ nickName?: string; avatarUrl?: string } | undefined> {
    return undefined
  }

  /**
   * The auth record is absent, not empty, so reading a scope from it needs optional access.
   */
  async getUserSetting(): Promise<{ auth?: Record<string, boolean> }> {
    return {}
  }
  async openSetting(): Promise<{ auth?: Record<string, boolean> }> {
    return {}
  }
  /**
   * Resolves to false for every scope, which reads as a refusal and not as an error.
   */
  async authorize(_scope: string): Promise<boolean> {
    return false
  }
  requirePrivacyAuthorize(options: Answer): void {
    // The message says that the current platform doesn't support the privacy authorization
    // interface.
    options.fail?.(-1, '当前平台不支持隐私授权接口')
  }

  getMenuBoundingRect(): Rect | undefined {
    return undefined
  }
  /**
   * The listener isn't stored and never runs, so a layout can't rely on it for a first position.
   */
  onMenuBoundingRectChange(_listener: (rect: Rect) => void): void {}
  offMenuBoundingRectChange(_listener: (rect: Rect) => void): void {}
  getSystemInfo():
    | { platform: string; system: string; windowWidth: number; windowHeight: number; [key: string]: unknown }
    | undefined {
    return undefined
  }

  async getPowerMode(): Promise<unknown> {
    return undefined
  }
  async setPowerMode(_mode?: unknown): Promise<boolean> {
    return false
  }
  async registerFont(..._options: unknown[]): Promise<undefined> {}
  async getFromClipboard(): Promise<string> {
    return ''
  }

  restartProgram(): void {}
  clearFileCache(): void {}
  addCrashBreadcrumb(..._options: unknown[]): void {}

  getAppContentConfigByName(_name: string): undefined {}
  getAppContentOssVersion(): undefined {}
}
