/*
 * Fills codes in message texts with values from a receiver's record and compares the whole result.
 * The e-mail cases also cover codes split by tags and names that contain markup; the SMS case
 * covers the change to Latin letters that follows the filling.
 */
import { expect, test } from 'vitest'
import { fillEmail, fillSms, type Receiver } from './mergeCodes'

const aysel: Receiver = { type: 'contact', record: { contactname: 'Aysel', company: 'Şəki MMC' } }
/**
 * Here the company is an id, as on an open card, so its name has to come from the related records.
 */
const card = { contactname: 'Aysel', company: 'id1' }

// A code without a value becomes one blank, hence the two blanks after "Hello".
test.each<[string, Receiver, string]>([
  ['Hello !contact.name', aysel, 'Hello Aysel'],
  ['!contact.name, !contact.name', aysel, 'Aysel, Aysel'],
  ['of !contact.company.name', aysel, 'of Şəki MMC'],
  ['Hello !contact.name', { type: 'contact', record: {} }, 'Hello  '],
  ['Hello !contact.name', { type: 'contact' }, 'Hello  '],
  ['Hello !company.name', aysel, 'Hello  '],
  ['Hello !deal.company.name', { type: 'project', record: { company: 'Şəki MMC' } }, 'Hello  '],
  [
    '!contact.company.name',
    { type: 'contact', record: card, related: { companies: { companyname: 'Xəzər' } } },
    'Xəzər',
  ],
  // An id is nothing to show to anybody.
  ['!contact.company.name', { type: 'contact', record: card, related: {} }, ' '],
  [
    '!deal.contact.name',
    { type: 'lead', record: { contacts: 'c1' }, related: { contact: { contactname: 'Elvin' } } },
    'Elvin',
  ],
  // Somebody has marked a part of it.
  ['Hello !<strong>contact</strong>.name!', aysel, 'Hello <strong>Aysel</strong>!'],
  ['<em>Hello !contact.n</em>ame', aysel, '<em>Hello Aysel</em>'],
])('%s for %o', (text, receiver, filled) => expect(fillEmail(text, receiver)).toBe(filled))

// Replaced text is not searched again, so a name that reads "!company.name" stays. It comes from a
// function, so "$&" has no special meaning either.
test.each([
  ['<img src=x onerror=alert(1)>', '&lt;img src=x onerror=alert(1)&gt;'],
  ['!company.name', '!company.name'],
  ["$& $1 $'", '$&amp; $1 $&#39;'],
])('the name %s is only text in an e-mail', (contactname, shown) => {
  expect(fillEmail('<b>!contact.name</b>', { type: 'contact', record: { contactname } })).toBe(`<b>${shown}</b>`)
})

test('an SMS has Latin letters and no markup signs', () => {
  const receiver = { type: 'company', record: { companyname: 'Çıraq & Oğlu' } }
  // Letters are changed after filling, so both the template and the name lose theirs, while "&"
  // stays unescaped.
  expect(fillSms('Şəki üçün: !company.name, İyul 2024', receiver)).toBe('Seki ucun: Ciraq & Oglu, Iyul 2024')
})
