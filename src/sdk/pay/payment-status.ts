/** The names of the statuses in the payment list. An operator's number for a status is its place here, from 0 on. */
const STATUSES = ['unpaid', 'paid', 'refunded', 'closed', 'doubtful'] as const

export type PaymentStatus = (typeof STATUSES)[number] | 'unknown'

/** Names the status that a payment has in the operator's payment list. */
export const paymentStatus = (status: unknown): PaymentStatus => STATUSES[Number.parseInt(`${status}`, 10)] ?? 'unknown'
