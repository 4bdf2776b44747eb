/*
 * Puts a filled filter form into one line of text. `searchWords` goes through the controls that
 * the filter shows, takes what each one holds by its key and passes it to the entry of `words` for
 * that kind of input. What the entry returns decides whether the control is left out, stands with
 * its label or stands alone.
 */
import { t } from 'client/platform/texts'
import { customFieldsOf } from 'client/record/customFields'
import { dictionaries, groups, people } from 'client/record/fields/choices'
import { pipelineName, stageOf } from 'client/record/pipelines'
import { isSame } from 'live/merge'
import { displaySimpleDate, readDate } from 'model/platform/dates'
import { optionsOf } from 'model/record/customFieldValues'
import type { Control, Held } from './controls'
import type { FilterState } from './filterState'

/** What somebody looks for, in the words of the form; a name needs none: "“Aysel”, Category: Partner". */
export const searchWords = (filter: FilterState): string =>
  filter.controls
    .flatMap(control => {
      const { key, start, label } = control
      const held = filter.values[key]
      // A control that still holds its start value counts as untouched, so a default is not named.
      if (held === undefined || isSame(held, start)) return []
      // The cast is needed because the compiler cannot tie `control.input` to the type of `held`.
      const said = (words[control.input] as (held: unknown, control: Control, filter: FilterState) => string | false)(
        held,
        control,
        filter,
      )
      if (said === false) return []
      if (filter.isOwnName(control)) return `“${said}”`
      return control.input === 'ownFields' ? said : [t(label), said].filter(Boolean).join(': ')
    })
    .join(', ')

/**
 * One end is enough: ['5', ''] gives "5 –" and ['', '9'] gives "– 9", while two empty ends give
 * `false`.
 */
const range = (ends: readonly string[]) => ends.some(Boolean) && ends.join(' – ').trim()

/** What is held by each kind of control. Nothing: its label says enough. `false`: it asks for nothing. */
const words: { [Input in keyof Held]: (held: Held[Input], control: Control, filter: FilterState) => string | false } = {
  text: typed => typed.trim() || false,
  amount: typed => typed.trim() || false,
  choice(id, { entries = [], from }) {
    // Entries of the control itself go before those of the lists. Their labels are text keys and
    // need `t`; labels from the lists are shown as they are.
    const own = entries.find(([value]) => value === id)
    if (own) return t(own[1])
    const choices =
      from === 'people' ? people() : from === 'groups' ? groups() : from ? dictionaries[from].choices() : []
    // An id that no list holds gives '', so the label stands alone and the control is still
    // mentioned.
    return choices.find(({ value }) => value === id)?.label ?? ''
  },
  pipeline: (id, _, { kind }) => pipelineName(kind as 'deal', id),
  stage: (id, _, { kind }) => stageOf(kind as 'deal', id)?.name ?? false,
  record: picked => picked?.name ?? false,
  owner: ({ record }) => record?.name ?? false,
  tags: names => names.length > 0 && names.join(', '),
  days: ends => range(ends.map(end => displaySimpleDate(readDate(end)))),
  numbers: range,
  durations: range,
  times: range,
  percents: ends => `${ends.join(' – ')}%`,
  // Empty parts are dropped before joining, so ['12', ''] gives "12" without a dot.
  birthday: ends => ends.some(Boolean) && ends.filter(Boolean).join('.'),
  tick: () => '',
  ownFields: (held, _, { kind }) =>
    customFieldsOf(kind)
      .flatMap(field => {
        const values = held[field._id]?.filter(Boolean) ?? []
        const chosen = optionsOf(field).filter(({ _id }) => values.includes(_id))
        // Ids of options become their names; a field where no option matches shows the held values
        // themselves.
        const said = chosen.length > 0 ? chosen.map(({ name }) => name) : values
        return said.length > 0 ? `${field.name}: ${said.join(', ')}` : []
      })
      .join(', ') || false,
}
