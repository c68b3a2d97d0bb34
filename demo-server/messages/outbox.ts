export interface SentMessage {
  kind: 'mail' | 'sms'
  to: string
  text: string
  /** The one-time password, new password or address that the message carries. */
  secret: string
}

/** Stands for the mail and SMS services: what would be sent is printed and can be read by tests. */
export class Outbox {
  readonly messages: SentMessage[] = []

  constructor(private readonly quiet = false) {}

  send(message: SentMessage): void {
    this.messages.push(message)
    if (this.messages.length > 100) this.messages.shift()
    if (!this.quiet) console.log(`${message.kind} to ${message.to}: ${message.text} ${message.secret}`)
  }
}
