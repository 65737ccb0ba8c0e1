import { Component } from '../../platform/engine/component'

/**
 * The base of components that show a whole screen. The engine's hooks do nothing until a derived class overrides them.
 */
export class ZScene extends Component {
  override onLoad(): void {}
  override start(): void {}
  override onEnable(): void {}
  override onDisable(): void {}
  override update(_seconds: number): void {}
  override lateUpdate(_seconds: number): void {}
  override onDestroy(): void {}
}
