import { withLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import { ClientCompanies, Contacts, Projects } from 'backend/platform/kinds'
import { tellStored } from 'backend/record/happened'
import { isClosedForm, madeBy, store } from 'backend/record/newRecords'
import { close, firstPlace } from 'backend/record/staged'
import { visiblePart } from 'model/accounts/rights'
import { clean } from 'model/platform/schema'
import { newProjectMethods } from 'model/projects/newProject'
import { ProjectRecord } from 'model/projects/projects'

export const newProjectAnswers = answers(newProjectMethods, {
  addProject: slow(async (me, { paymentLink: payment, status, createdAt, ...typed }) => {
    me.needs('projects', 'add')
    const { _id, line, currency, contacts = '', company = '' } = typed
    const paymentLink = payment && (await withLink(me, { ...payment, paymentId: _id }, currency))

    return me.transaction((): true => {
      const known = me.table(Projects).get(_id)
      if (isClosedForm(me, known)) return true
      const { pipe, lineDates, index } = known?.line === line ? known : firstPlace(me, 'project', line)
      const { customFields } = visiblePart(me.rights, 'projects', typed)
      // Where the customer came from is where the project comes from.
      const { contactSource } = me.get(Contacts, contacts) ?? me.get(ClientCompanies, company) ?? {}
      const project = clean(
        ProjectRecord,
        madeBy(me, {
          ...{ ...typed, customFields, paymentLink, contactSource, pipe, lineDates, index },
          ...(me.isRoot && createdAt && { createdAt }),
          // What is completed at once has been carried out already.
          ...(status && { started: true, startDate: new Date(), endDate: new Date() }),
        }),
      )
      tellStored(me, 'project', project, store(me, Projects, project))
      if (status) close(me, 'project', _id, { status, endDay: new Date() })
      return true
    })
  }),
})
