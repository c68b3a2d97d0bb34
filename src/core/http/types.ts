import type { ButtonStyle } from '@/ui/dialogs/dialogs'

/** One row of the request patterns table: how a call is presented to the user. */
export interface ServiceDef {
  /** Stem of the call's translation keys and name of its waiting overlay. */
  name: string
  pattern: RegExp
  /** Messages appear as toasts; otherwise as inline alerts. */
  pop?: boolean
  /** A waiting overlay bound to `name` shows while the call runs. */
  dataWaiting?: boolean
  /** Completed calls are reported to the analytics client. */
  eventLog?: boolean
  /** The call is held while another waiting call carries the same group key. */
  dataBlocking?: string
  /** Seconds until a held call is tried again. */
  repeatAfterBlock?: number
  confirmButtonLabel?: string
  cancelButtonLabel?: string
  confirmButtonStyle?: ButtonStyle
  cancelButtonStyle?: ButtonStyle
}

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
export type ResponseType = 'arraybuffer' | 'blob' | 'text'

/** A call of the server's REST interface: `<rest base>/<root>/<segments>`. */
export interface RestCall {
  method: Method
  /** Selects the part of the API; everything about records is below "tulan". */
  root: string
  /** Names and ids, one each; the request layer encodes them, a "/" within one too. */
  segments?: (string | undefined)[]
  /** Query parameters: a list repeats its name, undefined is left out. */
  params?: object
  /** Sent by POST and PUT only. */
  data?: unknown
  headers?: Record<string, string>
  responseType?: ResponseType
  /** An HTML page is a proper answer; it counts as a failure otherwise, unless `responseType` is "text". */
  acceptsHtml?: boolean
  /** False keeps the call out of the request cache. */
  cacheable?: boolean
  /** False silences the messages for lost connections, 403 and 404. */
  showError?: boolean
  /** A finished text that is asked in place of the pattern's question. */
  confirmation?: string
  /** Runs once the user has agreed; the call is sent when it answers true. */
  beforeSending?(): Promise<boolean>
  /**
   * Looks for what the server has made of the call, when no answer came and before it is sent again. What it
   * resolves with stands for the answer; null says that there is nothing.
   */
  findOutcome?(): Promise<unknown>
  /** The page sends it by itself, without a press: nobody can be asked about it. */
  unattended?: true
}

export interface RequestConfig {
  method: Method
  url: string
  withCredentials: true
  cache: false
  showError: boolean
  params?: object
  data?: unknown
  headers: Record<string, string>
  responseType?: ResponseType
  acceptsHtml?: boolean
  /** The device knew that it had no connection, so the server can't have got it. */
  sentOffline?: true
  unattended?: true
  /** The stored record that a file is sent for. */
  recordId?: string
  /** Set when the request was sent again after a renewed token session. */
  __tokenedSession401Retried?: boolean
}

export interface HttpAnswer<Body = unknown> {
  data: Body
  /** 0 when no answer came. */
  status: number
  headers(name: string): string | null
  config: RequestConfig
}

/**
 * How a call ended. `status` is -1 when it was cancelled or could not be prepared; `mayBeDone` says that the server may
 * have done it, though no answer came.
 */
export type RestResult<Body> =
  | { ok: true; data: Body; status: number; response?: HttpAnswer }
  | { ok: false; data: unknown; status: number; response?: undefined; mayBeDone?: boolean }

/** What the server says of a failure. */
export interface ServerFailure {
  Def?: string
  DefParams?: unknown[]
  Code?: string
  identifier?: string
  error?: string
}
