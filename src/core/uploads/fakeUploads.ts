import { vi } from 'vitest'

/** A file on its way to a server that the test plays. */
export interface SentFile {
  method: string
  address: string
  headers: Record<string, string>
  form: FormData
  aborted: boolean
  progress(loaded: number, total?: number): void
  /** Status 0 stands for a lost connection. */
  answer(status: number, body?: unknown): void
}

/** Stands in for the requests that carry files; answers with those sent so far. */
export function fakeUploads(): SentFile[] {
  const sent: SentFile[] = []
  class FakeRequest extends EventTarget {
    readonly upload = new EventTarget()
    status = 0
    responseText = ''
    withCredentials = false
    private readonly file: Omit<SentFile, 'form'> = {
      method: '',
      address: '',
      headers: {},
      aborted: false,
      progress: (loaded, total = 0) =>
        this.upload.dispatchEvent(Object.assign(new Event('progress'), { loaded, total })),
      answer: (status, body) => {
        this.status = status
        this.responseText = body === undefined ? '' : JSON.stringify(body)
        this.dispatchEvent(new Event('loadend'))
      },
    }
    open(method: string, address: string) {
      Object.assign(this.file, { method, address })
    }
    setRequestHeader(name: string, value: string) {
      this.file.headers[name] = value
    }
    getResponseHeader = () => null
    send(form: FormData) {
      sent.push(Object.assign(this.file, { form }))
    }
    abort() {
      this.file.aborted = true
      this.file.answer(0)
    }
  }
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
  return sent
}
