import { contains, criterion, is, ofPeopleAndCompanies, within } from 'model/record/criterion'

/** All that such records can be searched by. */
export const contactCriteria = {
  ...ofPeopleAndCompanies,
  contactname: contains('contactname'),
  post: contains('post'),
  gender: is('gender'),
  company: is('company'),
  birthday: within('birthday'),
  birthdayString: criterion('date', 'returnsOn')('birthdayString'),
}
