import { contains, is, ofPeopleAndCompanies } from 'model/record/criterion'

/** All that such records can be searched by. */
export const companyCriteria = {
  ...ofPeopleAndCompanies,
  companyname: contains('companyname'),
  voen: contains('voen'),
  contacts: is('contacts'),
}
