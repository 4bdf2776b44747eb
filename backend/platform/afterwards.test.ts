/*
 * Pins down when work given to afterwards runs: once the outermost transaction is stored, in the
 * order it was handed in, and not at all if that transaction throws. Commits, sendings and logged
 * errors go into one list, whose order is the proof.
 */
import { Tags } from 'backend/record/kinds'
import { expect, test, vi } from 'vitest'
import { Backend } from './backend'
import { CompanyMe } from './me'

test('what leaves the house waits for the whole transaction, and fails for itself', () => {
  const backend = new Backend({ port: 0, host: '', clientDir: '', mailFrom: '' }, { answers: {}, feeds: {} })
  const form = new CompanyMe(backend, 'us', 'Web form')
  const done: string[] = []
  backend.store.onCommit(changes => done.push(`${changes.length} stored`))
  const failed = vi.spyOn(console, 'error').mockImplementation(error => done.push(error.message))
  const send = (name: string) =>
    form.transaction(() => {
      form.insert(Tags, { _id: name, name })
      form.afterwards(() => done.push(`sent ${name}`))
    })

  form.transaction(() => {
    form.afterwards(() => {
      throw new Error('No line')
    })
    send('one')
    send('two')
  })
  // The inner transaction of "three" has already ended when the outer one throws, yet neither its
  // tag nor its message may get out.
  const refused = () =>
    form.transaction(() => {
      send('three')
      throw new Error('Refused')
    })
  expect(refused).toThrow('Refused')
  expect(done).toEqual(['2 stored', 'No line', 'sent one', 'sent two'])
  failed.mockRestore()
})
