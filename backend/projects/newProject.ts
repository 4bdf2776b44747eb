import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { firstLink } from 'backend/payments/payments'
import { answers, slow } from 'backend/platform/answers'
import { tellStored } from 'backend/record/happened'
import { madeBy, store } from 'backend/record/newRecords'
import { begun, close } from 'backend/staged/staged'
import { clean } from 'model/platform/schema'
import { newProjectMethods } from 'model/projects/newProject'
import { ProjectRecord } from 'model/projects/projects'
import { Projects } from './kinds'

export const newProjectAnswers = answers(newProjectMethods, {
  addProject: slow(async (me, { status, ...typed }) => {
    const { _id, contacts = '', company = '' } = typed
    const paymentLink = await firstLink(me.needs('projects', 'add'), 'project', typed)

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
      const taken = store(me, Projects, project, { status })
      tellStored(me, 'project', project, taken)
      // Who sends it again does not close what others have reopened meanwhile.
      if (status && taken.has('status')) close(me, 'project', _id, { status, endDay: new Date() })
      return true
    })
  }),
})
