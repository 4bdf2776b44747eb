import { withLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import { ClientCompanies, Contacts, Projects } from 'backend/platform/kinds'
import { tellStored } from 'backend/record/happened'
import { madeBy, store } from 'backend/record/newRecords'
import { begun, close } from 'backend/record/staged'
import { clean } from 'model/platform/schema'
import { newProjectMethods } from 'model/projects/newProject'
import { ProjectRecord } from 'model/projects/projects'

export const newProjectAnswers = answers(newProjectMethods, {
  addProject: slow(async (me, { paymentLink: payment, status, ...typed }) => {
    me.needs('projects', 'add')
    const { _id, currency, contacts = '', company = '' } = typed
    const paymentLink = payment && (await withLink(me, { ...payment, paymentId: _id }, currency))

    return me.transaction((): true => {
      const start = begun(me, 'project', typed)
      if (!start) return true
      // Where the customer came from is where the project comes from.
      const { contactSource } = me.get(Contacts, contacts) ?? me.get(ClientCompanies, company) ?? {}
      // What is completed at once has been carried out already.
      const carriedOut = status && { started: true, startDate: new Date(), endDate: new Date() }
      const project = clean(
        ProjectRecord,
        madeBy(me, { ...typed, ...start, ...carriedOut, contactSource, paymentLink }),
      )
      tellStored(me, 'project', project, store(me, Projects, project))
      if (status) close(me, 'project', _id, { status, endDay: new Date() })
      return true
    })
  }),
})
