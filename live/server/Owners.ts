/** Connections by whom they belong to: somebody with all his windows, or the visitors of one address. */
export class Owners<Connection> {
  readonly #connections = new Map<string, Set<Connection>>()

  /** The oldest comes first. */
  of(owner: string): Connection[] {
    return [...(this.#connections.get(owner) ?? [])]
  }

  add(owner: string, connection: Connection) {
    const connections = this.#connections.get(owner) ?? new Set()
    this.#connections.set(owner, connections.add(connection))
  }

  remove(owner: string, connection: Connection) {
    const connections = this.#connections.get(owner)
    connections?.delete(connection)
    if (connections?.size === 0) this.#connections.delete(owner)
  }
}
