import type { UiButton } from '../../src/platform/ui/button'
import type { UiComponent } from '../../src/platform/ui/component'
import type { Place, World } from './world'

export type Credentials = { phone: string } | { account: string; password: string }

/** Milliseconds until the player repeats a step that had no effect, and until he cancels a wait. */
const ANSWER_TIME = 2500
const PATIENCE = 9000

/** Milliseconds after which a screen that offers no way on is noted in `stuckAt`. */
const TOO_LONG = 60000

/** The person who uses the app. He answers what he is asked, waits for a while, and tries again. */
export class Player {
  /** What he has pressed and read. */
  readonly trail: string[] = []
  /** The screens that have covered the app for too long without offering a way on. */
  readonly stuckAt: string[] = []
  /** How the device's last account has logged in. The app then offers that account at the next login. */
  private knownAs: Credentials | null = null
  private place: Place = 'loading'
  private top: UiComponent | null = null
  private since = 0
  private tries = 0
  private nextTry = 0

  constructor(
    private readonly world: World,
    public credentials: Credentials,
  ) {}

  /**
   * Answers whatever comes until the player is at `place` and nothing covers it. Throws if that takes longer than `ms`.
   */
  async reach(place: Place, ms = 60000): Promise<void> {
    const { world } = this
    const end = world.clock.now() + ms
    // First let the app do all that it can do at once, because no person is quick enough to press anything before that.
    await world.run(0)
    while (world.place !== place || world.screen.isCovered) {
      if (world.clock.now() > end) throw new Error(`at ${world.place}, not at ${place}: ${world.describe()}`)
      await this.act()
      await world.run(100)
    }
    this.knownAs = this.credentials
  }

  /** Looks at the screen and does the next thing, if there is one. */
  async act(): Promise<void> {
    if (this.world.isClosed) {
      this.trail.push('open')
      await this.world.open()
    }
    const { screen, clock } = this.world
    const { top } = screen
    const { place } = this.world
    const now = clock.now()
    if (top !== this.top || place !== this.place) Object.assign(this, { top, place, since: now, tries: 0, nextTry: 0 })
    const answer = this.answers[top?.constructor.name ?? '']
    if (!answer || now < this.nextTry) return
    const done = await answer(now - this.since)
    if (done) {
      this.trail.push(done)
      this.tries++
      this.nextTry = clock.now() + ANSWER_TIME
    } else if (now - this.since > TOO_LONG) {
      this.stuckAt.push(`${place}: ${screen.shown}`)
      this.since = now
    }
  }

  private press = async (name: string): Promise<string> => {
    const { screen } = this.world
    if (!screen.find(name)) return ''
    await screen.press(name)
    return name
  }

  /**
   * What the player does, by the class of the topmost screen. `waited`: milliseconds since that screen came up. Returns
   * what he has done, or "" for nothing.
   */
  private readonly answers: Record<string, (waited: number) => Promise<string>> = {
    ToviComplianceComp: () => this.press('agree_btn'),
    // Wait a second first, because a player whom the app knows is logged in without this button.
    LoadingComp: async (waited) => (waited > 1000 ? this.press('btn_login') : ''),
    ComplianceComp: () => this.press('agree_btn'),
    UpdateInfoComp: () => this.press('cancel_btn'),
    ProtocolComp: () => this.press('btn_agree'),
    WaitingComp: async (waited) => (waited > PATIENCE ? this.press('btn_cancle') : ''),
    ToviLoadingComp: async (waited) => (waited > PATIENCE ? this.press('btnCancel') : ''),
    AlertComp: async () => {
      const { screen, app } = this.world
      const { message } = screen
      const other = screen.find('btn_refuse') as UiButton | null
      const canRetry = other?.title === '重试'
      await this.press(canRetry ? 'btn_refuse' : 'btn_agree')
      // The alert asks for a new login, so the player logs out.
      if (!canRetry && /请重新登录/.test(message)) app.AppManager.instance.logout()
      return `“${message}”`
    },

    ToviLoginComp: () =>
      this.press(this.knownAs === this.credentials && this.tries < 2 ? 'quick_login_btn' : 'other_login_btn'),
    ToviPhoneLoginComp: async () => {
      const { screen } = this.world
      const { credentials } = this
      if (!(screen.find('protocol.check') as UiButton | null)?.selected) await screen.press('protocol.check')
      if (!('phone' in credentials)) return this.press('account_login_btn')
      await screen.type('phone_num_input_comp.input_txt', credentials.phone)
      return this.press('next_btn')
    },
    ToviVerificationCodeComp: async () => {
      // Go back for a new code when this one didn't help: the server may have used it up although its answer was lost.
      if (this.tries > 1) return this.press('back_btn')
      const phone = 'phone' in this.credentials ? this.credentials.phone : ''
      await this.world.screen.type('n15', this.world.server.lastCode(phone))
      return 'code'
    },
    ToviAccountSelectComp: async () => {
      await this.world.screen.pick('account_list')
      return 'account'
    },
    ToviRealNameComp: async () => {
      await this.world.screen.type('account_input_comp.name_input_txt', '张三')
      await this.world.screen.type('id_input_comp.id_input_txt', '11010519491231002X')
      return this.press('real_name_btn')
    },
    ToviAccountLoginComp: async () => {
      const { screen } = this.world
      const { account = '', password = '' } = this.credentials as { account?: string; password?: string }
      await screen.type('account_input_txt.input_txt', account)
      await screen.type('passward_input_txt.input_txt', password)
      return this.press('login_btn')
    },
  }
}
