import type { criteria } from 'model/record/criteria'
import type { RecordKind } from 'model/record/recordKinds'
import type { Control } from './controls'
import { companyForm } from './forms/company'
import { contactForm } from './forms/contact'
import { dealForm } from './forms/deal'
import { expenseForm, incomeForm, reportForm } from './forms/finance'
import { productForm } from './forms/product'
import { projectForm } from './forms/project'
import { taskForm } from './forms/task'

type Forms = { [Kind in RecordKind]: readonly Control<keyof (typeof criteria)[Kind] & string>[] }

/** All that each kind of record can be searched by, in the order in which it stands on the screen. */
export const filterForms: Forms = {
  company: companyForm,
  contact: contactForm,
  deal: dealForm,
  expense: expenseForm,
  income: incomeForm,
  product: productForm,
  project: projectForm,
  report: reportForm,
  task: taskForm,
}
