/** A refused call: `error` says what happened (a code, a text key or an object with a `code`), `reason` says it in words. */
export class CallError extends Error {
  constructor(
    readonly error: unknown,
    readonly reason?: string,
  ) {
    super(reason === undefined ? String(error) : `${reason} [${error}]`)
    this.name = 'CallError'
  }
}

/** The connection broke before the answer came, or there was none: nobody knows whether the call was carried out. */
export const lostConnection = 'connectionLost'
