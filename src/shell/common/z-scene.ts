import { Component } from '../../platform/engine/component'

/** The base of what puts a whole screen up; whoever derives from it calls the hooks that it overrides. */
export class ZScene extends Component {
  override onLoad(): void {}
  override start(): void {}
  override onEnable(): void {}
  override onDisable(): void {}
  override update(_seconds: number): void {}
  override lateUpdate(_seconds: number): void {}
  override onDestroy(): void {}
}
