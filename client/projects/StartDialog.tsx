import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { type DateRange, DateRangeField } from 'client/ui/DateRangeField'
import { dateText } from 'client/ui/dateText'
import { useOpening } from 'client/ui/useOpening'
import { observer } from 'mobx-react-lite'
import { clockAt, momentOf, readDate } from 'model/platform/dates'
import { record as schemaOf, text } from 'model/platform/schema'
import type { OpenProject } from 'model/projects/projectCard'

interface StartDialogProps {
  /** Left out while none is meant, as on a board. */
  project: (Pick<OpenProject, '_id' | 'formerDays'> & { projectname?: string }) | undefined
  /** The stage that it goes to at the same time, with the cards there. */
  move?: [stage: string, order: string[]]
  opened: boolean
  onClose(): void
}

/**
 * Asks for how long a project is planned, and starts it. Each time it begins with the next four weeks, or with the days
 * before it was stopped.
 */
export function StartDialog(props: StartDialogProps) {
  return <StartForm key={useOpening(props.opened)} {...props} />
}

const fourWeeks = (): DateRange => {
  const now = new Date()
  return [dateText(now), dateText(momentOf(clockAt(now).add(4, 'week')))]
}

const StartForm = observer(function StartForm({ project, move, opened, onClose }: StartDialogProps) {
  const { formerDays } = project ?? {}
  const form = useRecordForm({
    start: { days: formerDays ? [dateText(formerDays[0]), dateText(formerDays[1])] : fourWeeks() },
    schema: schemaOf({ days: text() }),
    means({ days: [start, end] }) {
      const [first, last] = [readDate(start), readDate(end)]
      return { days: first && last && first <= last ? `${start} - ${end}` : undefined }
    },
    wrong: { days: () => t('project.wrongPeriod') },
    method: 'startThisProject',
    args: ({ days }): [string, string] | [string, string, [string, string[]]] =>
      move ? [project!._id, days, move] : [project!._id, days],
    done: 'project.started',
    onSaved: onClose,
  })
  return (
    <FormDialog
      id="myModalProjectStartDate"
      opened={opened}
      onClose={onClose}
      title={t('projectStartTitle')}
      subject={project?.projectname}
      form={form}
      save={t('start_project')}
      saveClass="startProjectWithDate"
      isEdit
    >
      <DateRangeField
        id="search-daterange"
        label={t('projectStartAndEndDate')}
        plannedFrom={new Date()}
        {...form.field('days')}
      />
    </FormDialog>
  )
})
