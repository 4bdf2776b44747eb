/*
 * Lists the controls by which companies are searched, in one searchForm that the company list
 * uses. Shared controls come from commonControls and are adjusted here by spreading them and
 * overriding a key.
 */
import { author, category, group, linkedDeals, own, person, sourceOrNone } from 'client/record/search/commonControls'
import { choice, days, record, searchForm, tags, text } from 'client/record/search/controls'
import { can, isTicked } from 'model/accounts/rights'

/**
 * The override must follow the spread: in the author choice, absent replaces whatever author
 * brings under that name. linkedDeals returns several controls and is therefore spread into the
 * list.
 */
export const companySearch = searchForm('company', [
  text('companyname', 'company_name', 'company.sirketin_adi', { isName: true }),
  text('voen', 'voen', 'sms.company_voen', { absent: {} }),
  record('contacts', 'contact_name_search_table', 'lead.elaqe_ad', {
    of: 'contact',
    // This can takes the rights as its first argument, unlike the one of the client platform,
    // which the cards and forms use.
    needs: rights => can(rights, 'contacts', 'show') && isTicked(rights, 'companies', 'company'),
  }),
  choice('author', 'creatorCompany', 'creator', { ...author, absent: { author: '' } }),
  choice('responsibleUser', 'responsibleUserCompany', 'contact.cavabdeh', person),
  text('phones', 'company_number', 'contact.phone'),
  text('emails', 'company_email', 'contact.email'),
  choice('contactCategory', 'contactCategoryCompany', 'contact.kateqoria', { ...category, from: 'companyCategory' }),
  choice('contactSource', 'contactSourceCompany', 'contact.menbeyi', sourceOrNone),
  ...linkedDeals('checkCompanyLead', 'company_lead_status', 'company_fail_reason_search'),
  text('social', 'web_val_social_company', 'contact.sosial_sebeke_profili'),
  text('web_site', 'web_val_company', 'contact.web'),
  days('createdAt', 'company_createdAt', 'contact.createdAt', {
    names: ['company_createdAtStart', 'company_createdAtEnd'],
    hosts: ['panel'],
  }),
  tags('tagIds', 'tags_company', 'search.tag'),
  choice('groupId', 'groupId_company', 'company.kimgorebiler', group),
  own,
])
