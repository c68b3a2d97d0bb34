/**
 * Method and path of a request. In the path `<id>` stands for a record id, `<word>` for one word,
 * `<some>` for any text and `<any>` for any text or none.
 */
type Request = `${'GET' | 'POST' | 'PUT' | 'DELETE' | 'GET|POST' | 'POST|PUT'}:/${string}`

/** How the user sees one kind of call. */
export interface RequestPattern {
  request: Request | Request[]
  /** Requests that it does not apply to, with the same placeholders. */
  except?: string
  ignoreCase?: true
  /** Its messages are toasts; otherwise they are alerts within the page. */
  toast?: true
  /** The waiting overlay of this name shows while it runs. */
  overlay?: true
  /** It is reported to analytics. */
  analytics?: true
  /** For the question that comes before the call. */
  buttons?: {
    confirmButtonLabel: string
    confirmButtonStyle: 'success' | 'danger'
    cancelButtonLabel: string
    cancelButtonStyle: 'success' | 'danger' | 'default'
  }
}

/**
 * By name. A call's texts stand under `SERVICE_MESSAGES.<name>`, as far as it has them: `confirmation` is asked first,
 * `success` and `failure` tell how it went, and `notFound` of a 404.
 */
export type RequestPatterns = Record<string, RequestPattern>
