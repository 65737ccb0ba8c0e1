import type { World } from './world'

/** The payment codes of the operator's own page, of an aggregator's page and SDK, and of a link outside the app. */
export const PAY_BY = { page: 108, aggregator: 65, sdk: 78, link: 115 }

/** Makes our back end sell as other operators do. It doesn't use `world.trouble`, so a test can set that as well. */
export class Operator {
  payCode = PAY_BY.page
  /** Whether the pay page tells the app that it has been paid. */
  reports = true
  /**
   * Which requests are answered with `failure`, as by a gateway in front of the API, although they have been carried
   * out.
   */
  fails: (url: string) => boolean = () => false
  failure: object = { message: 'upstream timed out' }
  /** The pay links that the app has handed to the browser. */
  readonly links: string[] = []

  constructor(private readonly world: World) {
    const { backend } = world.server
    const answer = backend.request.bind(backend)
    backend.request = async (request) => {
      const reply = await answer(request)
      const says = (body: object) => ({ ...reply, body: JSON.stringify(body) })
      if (this.fails(request.url)) return says(this.failure)
      return request.url.includes('/payment/usable') ? says({ code: 200, data: { payment_type: this.payCode } }) : reply
    }
  }

  /** Begins to collect `links`. Call it when the app is open. */
  followLinks(): void {
    this.world.app.host.actions.openUrl = (url) => void (url.includes('/till') && this.links.push(url))
  }
}
