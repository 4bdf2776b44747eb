/*
 * Lists the controls by which contacts are searched, in one searchForm that the contact list uses.
 * Most are shared with other searches; gender and the birthday, which is asked as month and year,
 * are particular to contacts.
 */
import {
  author,
  category,
  group,
  linkedDeals,
  may,
  own,
  person,
  source,
  sourceOrNone,
} from 'client/record/search/commonControls'
import { birthday, choice, days, record, searchForm, tags, text } from 'client/record/search/controls'

/**
 * The contact source stands here twice under one id, which works because the hosts differ: the
 * page gets the plain choice, the panel the one from sourceOrNone. A host added to either would
 * put both into the same place. The creation date is limited to the panel in the same way.
 * Searching by company needs the right that may checks.
 */
export const contactSearch = searchForm('contact', [
  text('contactname', 'contact_name_table_simple_search', 'contact.elaqenin_adi_soyadi', { isName: true }),
  record('company', 'company_name', 'lead.sirket_ad', { of: 'company', needs: may('companies') }),
  choice('author', 'creator', 'creator', author),
  choice('responsibleUser', 'responsibleUser', 'contact.cavabdeh', person),
  text('phones', 'contact_number', 'contact.phone'),
  text('emails', 'contact_email', 'contact.email'),
  choice('contactCategory', 'contactCategory', 'contact.kateqoria', { ...category, from: 'contactCategory' }),
  choice('contactSource', 'contactSource', 'contact.menbeyi', { ...source, hosts: ['page'] }),
  choice('contactSource', 'contactSource', 'contact.menbeyi', { ...sourceOrNone, hosts: ['panel'] }),
  ...linkedDeals('checkContactLead', 'contact_lead_status', 'contact_fail_reason_search'),
  text('social', 'web_val_social', 'contact.sosial_sebeke_profili'),
  text('web_site', 'web_val_contact', 'contact.web'),
  choice('gender', 'gender_contact', 'contact.cinsi', {
    prompt: ['none', 'contact.cinsi'],
    entries: [
      ['male', 'profile.male'],
      ['female', 'profile.female'],
    ],
  }),
  birthday('birthday', 'birthday', 'contact.tevelud', { names: ['birthdayMonth', 'birthdayYear'] }),
  text('post', 'post_contact', 'contact.vezife'),
  days('createdAt', 'contact_createdAt', 'contact.createdAt', {
    names: ['contact_createdAtStart', 'contact_createdAtEnd'],
    hosts: ['panel'],
  }),
  tags('tagIds', 'tags_contact', 'search.tag'),
  choice('groupId', 'groupId_contact', 'company.kimgorebiler', group),
  own,
])
