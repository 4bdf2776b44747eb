import { changedAt, valueAt } from 'live/selector'
import { secretUses } from './tenant'

/** Settings for a form: of each secret it learns only that there is one, by an empty text. */
export const withoutSecrets = <Settings extends object>(settings: Settings): Settings =>
  Object.keys(secretUses).reduce((shown, path) => changedAt(shown, path, secret => (secret ? '' : undefined)), settings)

/**
 * Settings as a form sent them, with the stored secrets in place of empty ones. Where host or user name have changed, they
 * stay empty: the schema, or the service, then asks for them.
 */
export const withKeptSecrets = <Settings extends object>(stored: object, sent: Settings): Settings =>
  Object.entries(secretUses).reduce((kept, [path, uses]) => keep(stored, kept, path.split('.'), uses) as Settings, sent)

type Fields = Record<string, unknown>

function keep(stored: unknown, sent: unknown, [name = '', ...rest]: string[], uses: readonly string[]): unknown {
  if (!isFields(stored) || !isFields(sent)) return sent
  if (Array.isArray(sent)) {
    const known = new Map([stored].flat().map(entry => [(entry as Fields)._id, entry]))
    return sent.map(entry => keep(known.get(entry._id), entry, [name, ...rest], uses))
  }
  const start = `${name}.`
  const isSame = (path: string) => (valueAt(stored, path) || '') === (valueAt(sent, path) || '')
  if (!uses.every(path => path.startsWith(start) || isSame(path))) return sent
  if (rest.length === 0) return { ...sent, [name]: sent[name] || stored[name] }
  const inside = uses.filter(path => path.startsWith(start)).map(path => path.slice(start.length))
  return name in sent ? { ...sent, [name]: keep(stored[name], sent[name], rest, inside) } : sent
}

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null
