import { mvc } from '../../net/core/mvc'
import { clock, type TimerId } from '../../platform/base/clock'
import { AudioPlayer, speech } from '../../platform/engine/audio'
import { Node } from '../../platform/engine/node'
import { stage } from '../../platform/engine/stage'
import type { SoundDef } from '../../platform/ui/package'
import { findItem, itemUrl } from '../../platform/ui/packages'
import { sounds } from '../../platform/ui/sounds'
import { BRIDGE_EVENT_PLATFORM_AUDIO_INTERRUPTION_END } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { AudioType, define, STGKEY } from '../core/define'
import { logger } from '../core/logger'
import { FuiPackageManager, type PackSpec } from '../ui/fui-package-manager'

/** The player's sound settings. Volumes go from 0 to 1. */
export interface AudioOptions {
  music: boolean
  effect: boolean
  musicVolume: number
  effectVolume: number
}

/** The place of a UI package with sounds. Without `bundle`, the package lies in the built-in resources. */
export type AudioPackSpec = string | { bundle?: string; path: string }

interface SoundPack {
  name: string
  spec: PackSpec
  /** The UI packages that were loaded for these sounds. They are released when the sounds aren't needed any more. */
  held?: Promise<PackSpec[]>
}

const RECOVER_DELAY = 300

const packId = (name: string, spec: AudioPackSpec): string =>
  `${name}:${typeof spec === 'string' ? spec : (spec.bundle ?? 'default')}`

const toPackSpec = (spec: AudioPackSpec): PackSpec => {
  if (typeof spec === 'string') return spec
  return spec.bundle ? { bundle: spec.bundle, path: spec.path } : spec.path
}

/** Plays music and effects from UI packages, with the player's sound settings. */
export class Audio {
  private readonly options: AudioOptions = { music: true, effect: true, musicVolume: 0.4, effectVolume: 1 }
  private reading: Promise<AudioOptions> | null = null

  private readonly packs = new Map<string, SoundPack>()
  /** The package where sounds are looked for first. */
  private current = 'common'

  private node: Node | null = null
  private music: AudioPlayer | null = null
  private loops: AudioPlayer[] = []
  /**
   * The music that was requested last. If the player has switched music off, this music starts when he switches music
   * on.
   */
  private lastMusic = ''
  /**
   * Counts the calls that begin or end music. If another such call has come while a piece of music was loading, that
   * piece isn't played.
   */
  private musicCalls = 0
  private recovery: TimerId = 0
  private playOneShot: typeof sounds.playOneShot | null = null

  /** Called when the app starts and after each logout. */
  async init(): Promise<void> {
    this.reset()
    this.node = stage.root.addChild(new Node('AudioNode'))
    this.music = this.node.addComponent(AudioPlayer)
    this.filterEffects()
    sounds.buttonSound = itemUrl('base', 'fui_click')
    mvc.on(BRIDGE_EVENT_PLATFORM_AUDIO_INTERRUPTION_END, this.onInterruptionEnd, this)
    const { effect, effectVolume } = await this.getAudioOpt()
    setEffectScale(effect ? effectVolume : 0)
  }

  reset(): void {
    clock.clearTimeout(this.recovery)
    mvc.offAll(this)
    this.stop()
    this.node?.dispose()
    this.node = null
    this.music = null
    this.lastMusic = ''
    for (const pack of this.packs.values()) release(pack)
    this.packs.clear()
    this.current = 'common'
  }

  /** Sets the package in which sounds are looked for first. The package is loaded only when a sound is to be played. */
  setAudioPackage(name: string, spec: AudioPackSpec): void {
    const id = packId(name, spec)
    if (!this.packs.has(id)) this.packs.set(id, { name, spec: toPackSpec(spec) })
    this.current = name
  }

  clearAudioPackages(name: string, spec: AudioPackSpec): void {
    const id = packId(name, spec)
    const pack = this.packs.get(id)
    if (pack) release(pack)
    this.packs.delete(id)
    // A text of these sounds may still wait to be said.
    speech.silence()
  }

  async preload(): Promise<void> {
    for (const pack of this.packs.values()) pack.held ??= FuiPackageManager.ensurePackages([pack.spec])
    await Promise.all([...this.packs.values()].map((pack) => pack.held))
  }

  async playMusic(name: string, loop = true): Promise<void> {
    if (name === this.lastMusic && this.isMusicPlaying()) return
    this.lastMusic = name
    const call = ++this.musicCalls
    const options = await this.getAudioOpt()
    const clip = options.music ? await this.findClip(name) : null
    if (!clip || !this.music || call !== this.musicCalls) return
    this.music.clip = clip
    this.music.loop = loop
    this.music.volume = options.musicVolume
    this.music.play()
  }

  stopMusic(): void {
    this.musicCalls++
    this.music?.stop()
  }

  pauseMusic(): void {
    this.musicCalls++
    this.music?.pause()
  }

  /** Continues the paused music, or plays `name` if no music is paused. */
  async resumeMusic(name: string): Promise<void> {
    if (this.isMusicPlaying()) return
    if (this.music?.clip && this.music.currentTime > 0) this.music.play()
    else await this.playMusic(name)
  }

  isMusicPlaying(): boolean {
    return this.music?.playing ?? false
  }

  async playEffect(name: string, loop = false): Promise<void> {
    const options = await this.getAudioOpt()
    const clip = options.effect ? await this.findClip(name) : null
    // Check the setting again, because the player may have switched effects off while the sound was loaded.
    if (!clip || !this.node || !options.effect) return
    if (!loop) {
      sounds.playOneShot(clip, options.effectVolume)
      return
    }
    const player = this.node.addComponent(AudioPlayer)
    player.clip = clip
    player.loop = true
    player.volume = options.effectVolume
    player.play()
    this.loops.push(player)
  }

  stopEffect(): void {
    setEffectScale(0)
    speech.silence()
    for (const player of this.loops) player.destroy()
    this.loops = []
  }

  async resumeEffect(): Promise<void> {
    setEffectScale((await this.getAudioOpt()).effectVolume)
  }

  getAudioOpt(): Promise<AudioOptions> {
    this.reading ??= this.readOptions()
    return this.reading
  }

  /** Whether this kind of sound is switched on. With `Main`, true if music or effects are switched on. */
  async isAudioEnabled(kind = AudioType.Main): Promise<boolean> {
    const { music, effect } = await this.getAudioOpt()
    return (music && kind !== AudioType.Effect) || (effect && kind !== AudioType.Music)
  }

  /** Switches music or effects on or off; with `Main`, both. */
  async setAudioOpts(kind: AudioType, on: boolean): Promise<void> {
    const options = await this.getAudioOpt()
    const ofMusic = kind !== AudioType.Effect
    const ofEffects = kind !== AudioType.Music
    if (ofMusic) options.music = on
    if (ofEffects) options.effect = on
    this.storeOptions()
    if (ofEffects) await (on ? this.resumeEffect() : this.stopEffect())
    if (ofMusic) await (on ? this.resumeLast() : this.stopMusic())
  }

  async setMusicVolume(volume: number): Promise<void> {
    const options = await this.getAudioOpt()
    options.musicVolume = volume
    if (options.music && this.music) this.music.volume = volume
    this.storeOptions()
  }

  async setEffectVolume(volume: number): Promise<void> {
    const options = await this.getAudioOpt()
    options.effectVolume = volume
    if (options.effect) {
      setEffectScale(volume)
      for (const player of this.loops) player.volume = volume
    }
    this.storeOptions()
  }

  /** Continues the last music and the effects, unless the player has switched them off. */
  async resume(): Promise<void> {
    await Promise.all([this.resumeLast(), this.resumeEffect()])
  }

  stop(): void {
    this.stopMusic()
    this.stopEffect()
  }

  private async resumeLast(): Promise<void> {
    if (this.lastMusic) await this.resumeMusic(this.lastMusic)
  }

  private async readOptions(): Promise<AudioOptions> {
    try {
      Object.assign(this.options, await TOVI.Service.instance().getLocalStorage(optionsKey(), {}))
    } catch (error) {
      logger.warn('[audio] 音频设置读取失败: ', error)
    }
    return this.options
  }

  private storeOptions(): void {
    TOVI.Service.instance().setLocalStorage(optionsKey(), this.options)
  }

  /** Applies the player's settings to the sounds that the UI plays by itself, such as those of buttons. */
  private filterEffects(): void {
    this.playOneShot ??= sounds.playOneShot
    const play = this.playOneShot
    sounds.playOneShot = (clip, volumeScale = 1) => {
      if (this.options.effect) play(clip, volumeScale * this.options.effectVolume)
    }
  }

  private async findClip(name: string): Promise<SoundDef | null> {
    await this.preload()
    for (const pack of [this.current, ...[...this.packs.values()].map((each) => each.name)]) {
      const item = findItem(itemUrl(pack, name))?.item
      if (item?.type === 'sound') return item
    }
    logger.warn('[audio] clip not found in any loaded package: ', name)
    return null
  }

  private onInterruptionEnd(): void {
    clock.clearTimeout(this.recovery)
    this.recovery = clock.setTimeout(() => {
      // After a phone call, `music` may say that it is playing although nothing is heard. `resumeLast` would then do
      // nothing, so pause `music` first.
      if (this.isMusicPlaying()) this.music?.pause()
      this.resumeLast()
    }, RECOVER_DELAY)
  }
}

const optionsKey = () => `${STGKEY.AudioSet}${define.AppId}`

function setEffectScale(scale: number): void {
  sounds.volume = scale
  sounds.buttonVolume = scale
}

function release(pack: SoundPack): void {
  pack.held?.then((held) => FuiPackageManager.releasePackages(held))
}

export const audio = new Audio()
