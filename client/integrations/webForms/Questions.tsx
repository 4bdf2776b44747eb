/*
 * Edits the questions of a web form. The list belongs to the parent: each edit builds a new array
 * for onChange, and the questions come back through value. The first question is set apart, since
 * it can be neither removed nor made optional here; the others can change type, content, wording
 * and whether they are required. isAsked and freeContent keep two questions from choosing the same
 * thing, and questionProblems marks the lines once the parent reports an error.
 */
import { ActionIcon, Checkbox, TextInput } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { AddRowButton } from 'client/ui/AddRowButton'
import { Segments } from 'client/ui/Segments'
import { SelectField } from 'client/ui/SelectField'
import { useNextEntry } from 'client/ui/useNextEntry'
import { observer } from 'mobx-react-lite'
import { questionProblems, type WebFormField } from 'model/integrations/webForms'
import { newId } from 'model/platform/ids'
import { type ReactNode, useState } from 'react'
import { types, useContents } from './contents'
import styles from './Questions.module.css'

interface QuestionsProps {
  /** The first one asks for the name of a contact or a company. */
  value: WebFormField[]
  onChange(questions: WebFormField[]): void
  /** Some of them are wrong. */
  error?: ReactNode
}

/** What a form asks, a line for each question. */
export const Questions = observer(function Questions({ value: questions, onChange, error }: QuestionsProps) {
  const contentsOf = useContents()
  const entries = useNextEntry()
  // The id of the question added last, whose text field takes the focus when it mounts.
  const [added, setAdded] = useState('')
  const [nameQuestion, ...others] = questions
  // Worked out anew at each render while there is an error, so the marks follow the typing.
  // Without an error nothing is marked, not even a fresh line with no words yet.
  const problems = error ? questionProblems(questions) : undefined

  // Leaves out by, the question that is choosing; otherwise its own content would be disabled in
  // its own list. With A asking for x and B for y of one type, A's list disables y and keeps x.
  const isAsked = (type: WebFormField['type'], content: string, by?: WebFormField) =>
    questions.some(one => one !== by && one.type === type && one.content === content)
  /** The first thing that no other question asks of such a record. */
  const freeContent = (type: WebFormField['type'], by?: WebFormField) =>
    contentsOf(type).find(({ value }) => !isAsked(type, value, by))?.value ?? ''
  // Finds the question by identity, so it has to be the object from the current list; a copy would
  // match nothing and the change would be lost.
  const change = (question: WebFormField, changes: Partial<WebFormField>) =>
    onChange(questions.map(one => (one === question ? { ...one, ...changes } : one)))

  // The first type with something left to ask. When there is none, the button for adding is not
  // drawn, so add gets only types that have a free content.
  const free = types.find(({ value }) => freeContent(value))?.value
  function add(type: WebFormField['type']) {
    const _id = newId()
    setAdded(_id)
    onChange([...questions, { _id, required: false, type, content: freeContent(type), value: '' }])
  }

  // Spreads more last, so it wins over the defaults: the name question swaps in its own label and
  // placeholder that way.
  const words = (question: WebFormField, more: object = {}) => {
    const problem = problems?.get(question._id)
    return (
      <TextInput
        className={styles.words}
        aria-label={t('field_name_web_form')}
        placeholder={t('field_name_web_form')}
        autoComplete="off"
        value={question.value}
        error={problem && t(problem === 'empty' ? 'webForm.questionEmpty' : 'webForm.questionAskedTwice')}
        onChange={event => change(question, { value: event.currentTarget.value })}
        {...more}
      />
    )
  }

  // The name question offers the first two entries of types, so their order matters. A new type
  // there leaves the content as it is; in the lines below it also picks a free content, since the
  // one chosen before belongs to the old type.
  return (
    <div className={styles.questions}>
      {nameQuestion && (
        <div className={styles.question}>
          <Segments
            className={styles.about}
            label={t('webForm.mandatory')}
            value={nameQuestion.type}
            options={types
              .slice(0, 2)
              .map(({ value, label }) => ({ value, label: t(label), id: value, name: 'mandatoryType' }))}
            onChange={type => change(nameQuestion, { type })}
          />
          {words(nameQuestion, {
            name: 'mandotoryName',
            'aria-label': t('webForm.nameQuestion'),
            placeholder: t('webForm.nameQuestion'),
          })}
          <Checkbox className={styles.required} label={t('required')} checked disabled readOnly />
        </div>
      )}
      <ol {...entries}>
        {others.map(question => (
          <li key={question._id} className={styles.question}>
            <SelectField
              aria-label={t('chooseFieldWebType')}
              title={t('chooseFieldWebType')}
              choices={types.map(({ value, label }) => ({
                value,
                label: t(label),
                isDisabled: !freeContent(value, question),
              }))}
              value={question.type}
              onChange={type => change(question, { type, content: freeContent(type, question) })}
            />
            <SelectField
              aria-label={t('webForm.asksFor')}
              choices={contentsOf(question.type).map(choice => ({
                ...choice,
                isDisabled: isAsked(question.type, choice.value, question),
              }))}
              value={question.content}
              onChange={content => change(question, { content })}
            />
            {words(question, { autoFocus: question._id === added })}
            <Checkbox
              className={styles.required}
              label={t('required')}
              checked={question.required}
              onChange={event => change(question, { required: event.currentTarget.checked })}
            />
            <ActionIcon
              className="deleteWebField"
              aria-label={`${t('webForm.removeQuestion')}: ${question.value}`}
              onClick={() => onChange(questions.filter(one => one !== question))}
            >
              <IconX />
            </ActionIcon>
          </li>
        ))}
      </ol>
      {free && (
        <AddRowButton className="addNewWebFormField" what={t('webForm.addQuestion')} onClick={() => add(free)} />
      )}
    </div>
  )
})
